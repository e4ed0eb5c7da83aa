#pragma once

#include <string_view>

/// What class an object is, as rules and data need it: a literal name that is the same on every machine, an
/// identity for registries that file things by exact class, and the quick question whether one class is or
/// derives from another. The names appear in packages, recordings and messages: renaming a class that says
/// `KIND` means keeping its old name with `KIND_NAMED`.
class Kind {
 public:
  constexpr Kind(const char* name, const Kind* base) : _name(name), _base(base) {}
  Kind(const Kind&) = delete;

  std::string_view Name() const { return _name; }
  /// This class is the other one or derives from it.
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

/// In the public part of the class at the top of a hierarchy.
#define KIND_ROOT(Class)                            \
  static constexpr Kind ClassKind{#Class, nullptr}; \
  virtual const Kind& GetKind() const {             \
    return ClassKind;                               \
  }

/// In the public part of every class below it.
#define KIND(Class, BaseClass) KIND_NAMED(Class, BaseClass, #Class)
#define KIND_NAMED(Class, BaseClass, Name)                      \
  static constexpr Kind ClassKind{Name, &BaseClass::ClassKind}; \
  const Kind& GetKind() const override {                        \
    return ClassKind;                                           \
  }

/// The object as a T, or null when it is none. Both must belong to one `KIND` hierarchy.
template <class T, class U>
T* As(U* object) {
  return object && object->GetKind().Is(T::ClassKind) ? static_cast<T*>(object) : nullptr;
}
template <class T, class U>
const T* As(const U* object) {
  return object && object->GetKind().Is(T::ClassKind) ? static_cast<const T*>(object) : nullptr;
}
