#pragma once

#include <concepts>
#include <memory>
#include <type_traits>

/// Base of objects that handles can refer to: engine objects, transforms and components.
class Tracked {
 public:
  Tracked() = default;
  Tracked(const Tracked&) = delete;
  Tracked& operator=(const Tracked&) = delete;
  virtual ~Tracked() { EndLife(); }

  bool IsDestroyed() const { return _isDestroyed; }
  /// Returns a flag that becomes false when this object is destroyed. All handles to the object share it.
  const std::shared_ptr<bool>& Life() const {
    if (!_life) _life = std::make_shared<bool>(!_isDestroyed);
    return _life;
  }

 protected:
  /// Makes all handles to this object null. Its memory may be freed later.
  void EndLife() {
    _isDestroyed = true;
    if (_life) *_life = false;
  }

 private:
  mutable std::shared_ptr<bool> _life;
  bool _isDestroyed = false;
};

[[noreturn]] void ThrowEmptyHandle();

/// A weak pointer to an engine object, a component (optionally through an interface) or a transform. Becomes
/// null when the target is destroyed. Code that may outlive a view must use handles instead of plain
/// pointers.
template <class T>
class Handle {
 public:
  Handle() = default;
  Handle(std::nullptr_t) {}
  Handle(T* object) : _object(object) {
    if (!object) return;
    if constexpr (std::derived_from<T, Tracked>) {
      _life = object->Life();
    } else {
      auto* tracked = dynamic_cast<const Tracked*>(object);
      if (tracked) _life = tracked->Life();
    }
  }
  template <class U>
  requires(std::convertible_to<U*, T*> && !std::same_as<U, T>) Handle(const Handle<U>& other)
      : Handle(static_cast<T*>(other.Get())) {}

  T* Get() const { return _life && *_life ? _object : nullptr; }
  // Throws std::logic_error if the handle is null.
  T* operator->() const { return &**this; }
  T& operator*() const {
    T* object = Get();
    if (!object) ThrowEmptyHandle();
    return *object;
  }
  explicit operator bool() const { return Get() != nullptr; }
  friend bool operator==(const Handle& a, const Handle& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Handle& a, const T* b) { return a.Get() == b; }

 private:
  T* _object = nullptr;
  std::shared_ptr<bool> _life;
};
