#pragma once

#include <atomic>
#include <memory>
#include <vector>

/// Registry and owner of the game's services. `Need` throws if the service is missing. `Get` returns null
/// instead; use it in code that also runs before the start or after the end, and for services that release
/// builds don't have. Services are set on the main thread and released in reverse order.
class Services {
 public:
  Services() = default;
  virtual ~Services() { EndServices(); }
  Services(const Services&) = delete;

  /// Throws a `std::logic_error` with the name of the service if it is missing, which is a programming error.
  template <class T>
  static T& Need() {
    T* service = Get<T>();
    if (!service) TerminateForMissing(__PRETTY_FUNCTION__);
    return *service;
  }
  /// Returns null if the service doesn't exist.
  template <class T>
  static T* Get() {
    return _service<T>;
  }
  /// For other threads. The returned pointer keeps the service alive during the shutdown. Null if the service
  /// doesn't exist.
  template <class T>
  static std::shared_ptr<T> Share() {
    return _shared<T>.load().lock();
  }
  /// Registers the service for its class and the given base classes: `Set<IGameReadiness>(initializer)`.
  template <class... Bases, class T>
  T& Set(std::shared_ptr<T> service) {
    T& made = *service;
    (SetAs<Bases>(service), ...);
    SetAs<T>(std::move(service));
    return made;
  }

 protected:
  void EndServices() {
    while (!_owned.empty()) {
      // Unregistered first, so that a service isn't found while it is being destroyed.
      const Owned last = std::move(_owned.back());
      _owned.pop_back();
      last.Hide(last.Service.get());
    }
  }

 private:
  template <class T, class As>
  friend class Provided;
  struct Owned {
    std::shared_ptr<void> Service;
    void (*Hide)(void*);
  };
  [[noreturn]] static void TerminateForMissing(const char* need);
  template <class T>
  void SetAs(std::shared_ptr<T> service) {
    _service<T> = service.get();
    _shared<T> = service;
    _owned.push_back({std::move(service), [](void* ended) {
                        T* self = static_cast<T*>(ended);
                        _service<T>.compare_exchange_strong(self, nullptr);
                      }});
  }
  template <class T>
  static inline std::atomic<T*> _service = nullptr;
  template <class T>
  static inline std::atomic<std::weak_ptr<T>> _shared;

  std::vector<Owned> _owned;
};

/// For tests: a service that is registered during its lifetime, for its class and optionally a base class:
/// `Provided<StoreManager> store(player, rewards);`
template <class T, class As = T>
class Provided : public T {
 public:
  template <class... Args>
  explicit Provided(Args&&... args) : T(std::forward<Args>(args)...) {
    Services::_service<As> = this;
    Services::_service<T> = this;
  }
  ~Provided() {
    As* base = this;
    Services::_service<As>.compare_exchange_strong(base, nullptr);
    T* self = this;
    Services::_service<T>.compare_exchange_strong(self, nullptr);
  }
};
