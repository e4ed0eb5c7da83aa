#pragma once

#include <concepts>
#include <memory>
#include <type_traits>

/// Something whose end others may have to notice: engine objects, their transforms and components.
class Tracked {
 public:
  Tracked() = default;
  Tracked(const Tracked&) = delete;
  Tracked& operator=(const Tracked&) = delete;
  virtual ~Tracked() { EndLife(); }

  bool IsDestroyed() const { return _isDestroyed; }
  /// Turns false when this ends; shared by all handles.
  const std::shared_ptr<bool>& Life() const {
    if (!_life) _life = std::make_shared<bool>(!_isDestroyed);
    return _life;
  }

 protected:
  /// From here on every handle reads as empty, although the memory may live until the end of the frame.
  void EndLife() {
    _isDestroyed = true;
    if (_life) *_life = false;
  }

 private:
  mutable std::shared_ptr<bool> _life;
  bool _isDestroyed = false;
};

[[noreturn]] void ThrowEmptyHandle();

/// Points to an engine object, a component (also through an interface that it has) or a transform, and reads
/// as empty once that is destroyed. What outlives a view holds handles, never plain pointers.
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
  // An empty one throws: the engine logs it, and the game goes on without what the caller was about to do.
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
