#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

/// Unsubscribes when it is destroyed or reset. May outlive the signal.
class Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::shared_ptr<bool> alive) : _alive(std::move(alive)) {}
  Subscription(Subscription&&) noexcept = default;
  Subscription& operator=(Subscription&& other) noexcept {
    Reset();
    _alive = std::move(other._alive);
    return *this;
  }
  ~Subscription() { Reset(); }
  void Reset() {
    if (_alive) *_alive = false;
    _alive.reset();
  }
  explicit operator bool() const { return _alive != nullptr; }

 private:
  std::shared_ptr<bool> _alive;
};

/// Calls its listeners in order of subscription. During a call, listeners may unsubscribe, add others (which
/// are called from the next time on) or destroy the signal's owner. Not thread-safe.
template <class... Args>
class Signal {
 public:
  using Handler = std::function<void(Args...)>;

  [[nodiscard]] Subscription Listen(Handler handler) {
    auto alive = std::make_shared<bool>(true);
    std::erase_if(_listeners, [](const Listener& listener) { return !*listener.Alive; });
    _listeners.push_back({alive, std::make_shared<Handler>(std::move(handler))});
    return Subscription(alive);
  }
  /// Subscribes for the lifetime of the signal.
  void ListenForever(Handler handler) {
    _listeners.push_back({std::make_shared<bool>(true), std::make_shared<Handler>(std::move(handler))});
  }
  void operator()(Args... args) const {
    const std::vector<Listener> now = _listeners;
    for (const Listener& listener : now) {
      if (*listener.Alive) (*listener.Call)(args...);
    }
  }

 private:
  struct Listener {
    std::shared_ptr<bool> Alive;
    std::shared_ptr<Handler> Call;
  };
  std::vector<Listener> _listeners;
};
