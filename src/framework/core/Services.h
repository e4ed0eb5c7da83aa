#pragma once

#include <atomic>
#include <memory>
#include <vector>

/// The one way to a service of the game. `Need` is for nearly all: they outlive every object of the engine.
/// `Get` is for who may ask before the start or after the end, like the title, the log and the figures, and
/// for what a release lacks (`DebugManager`). Whoever owns this object owns the services; in the game that is
/// the application context. They are set on the main thread, and end in the reverse order of their making.
class Services {
 public:
  Services() = default;
  virtual ~Services() { EndServices(); }
  Services(const Services&) = delete;

  /// Without it the game was put together wrongly, or somebody asks too early or too late: that ends here,
  /// with its name.
  template <class T>
  static T& Need() {
    T* service = Get<T>();
    if (!service) SayMissing(__PRETTY_FUNCTION__);
    return *service;
  }
  /// Null while there is none.
  template <class T>
  static T* Get() {
    return _service<T>;
  }
  /// For other threads, which may ask while the services end.
  template <class T>
  static std::shared_ptr<T> Share() {
    return _shared<T>.load().lock();
  }
  /// Found by its class, and by those of its bases that are given: `Set<IGameReadiness>(initializer)`.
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
      // Nobody finds a service that is ending.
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
  [[noreturn]] static void SayMissing(const char* need);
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

/// A service for as long as this object lives, for tests: `Provided<StoreManager> store(player, rewards);`.
/// It is found by its class, and by that of its base when one is given.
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
