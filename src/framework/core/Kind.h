#pragma once

#include <string_view>

/// Lightweight type information: a fixed name, and a fast check for subclasses. Recordings contain the names.
/// When renaming a class, keep its old name with `KIND_NAMED`.
class Kind {
 public:
  constexpr Kind(const char* name, const Kind* base) : _name(name), _base(base) {}
  Kind(const Kind&) = delete;

  std::string_view Name() const { return _name; }
  /// Returns whether this is the other class or a subclass of it.
  bool Is(const Kind& other) const {
    for (const Kind* kind = this; kind; kind = kind->_base) {
      if (kind == &other) return true;
    }
    return false;
  }
  bool operator==(const Kind& other) const { return this == &other; }

 private:
  const char* _name;
  const Kind* _base;
};

/// Put this into the public part of a hierarchy's base class.
#define KIND_ROOT(Class)                            \
  static constexpr Kind ClassKind{#Class, nullptr}; \
  virtual const Kind& GetKind() const {             \
    return ClassKind;                               \
  }

/// Put this into the public part of every subclass.
#define KIND(Class, BaseClass) KIND_NAMED(Class, BaseClass, #Class)
#define KIND_NAMED(Class, BaseClass, Name)                      \
  static constexpr Kind ClassKind{Name, &BaseClass::ClassKind}; \
  const Kind& GetKind() const override {                        \
    return ClassKind;                                           \
  }

/// Casts the object to T. Returns null if it isn't one. Both classes must belong to the same `KIND`
/// hierarchy.
template <class T, class U>
T* As(U* object) {
  return object && object->GetKind().Is(T::ClassKind) ? static_cast<T*>(object) : nullptr;
}
template <class T, class U>
const T* As(const U* object) {
  return object && object->GetKind().Is(T::ClassKind) ? static_cast<const T*>(object) : nullptr;
}
