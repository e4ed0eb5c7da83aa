#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <utility>

/// A coroutine that can run over several frames. Started by a component, and stopped when the component's
/// object is deactivated or destroyed.
///
///   Routine Fade(Handle<UiImage> image, float seconds) {
///     co_await Seconds(0.3f);
///     while (...) { ...; co_await NextFrame(); }
///   }
///   StartRoutine(Fade(image, 0.5f));
///
/// Write coroutines as named functions with by-value parameters, never as capturing lambdas. A coroutine can
/// wait for another one: `co_await Fade(image, 1);`.
class [[nodiscard]] Routine {
 public:
  /// Condition under which the innermost of several nested coroutines continues. They share one `Wait`.
  struct Wait {
    std::coroutine_handle<> Resume;
    double Seconds = 0;
    /// If set, continues only when this becomes true.
    std::shared_ptr<const bool> Until;
  };

  struct promise_type {
    Wait* Waiting = nullptr;
    std::coroutine_handle<> Caller;
    std::exception_ptr Error;

    struct Finish {
      bool await_ready() noexcept { return false; }
      std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> ended) noexcept {
        auto caller = ended.promise().Caller;
        return caller ? caller : std::noop_coroutine();
      }
      void await_resume() noexcept {}
    };
    Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    Finish final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { Error = std::current_exception(); }
  };
  using Promise = std::coroutine_handle<promise_type>;

  Routine() = default;
  explicit Routine(Promise promise) : _promise(promise) {}
  Routine(Routine&& other) noexcept : _promise(std::exchange(other._promise, nullptr)) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(_promise, other._promise);
    return *this;
  }
  ~Routine() {
    if (_promise) _promise.destroy();
  }

  Promise Get() const { return _promise; }

  // For `co_await`: lets another coroutine wait for this one.
  bool await_ready() const { return !_promise || _promise.done(); }
  std::coroutine_handle<> await_suspend(Promise caller) {
    _promise.promise().Waiting = caller.promise().Waiting;
    _promise.promise().Caller = caller;
    return _promise;
  }
  void await_resume() const {
    if (_promise && _promise.promise().Error) std::rethrow_exception(_promise.promise().Error);
  }

 private:
  Promise _promise;
};

struct RoutineWait {
  double Duration = 0;

  bool await_ready() const { return false; }
  void await_suspend(Routine::Promise routine) const {
    *routine.promise().Waiting = {routine, Duration, nullptr};
  }
  void await_resume() const {}
};

/// Continues in the next frame.
inline RoutineWait NextFrame() {
  return {};
}
/// Continues after a number of seconds of scaled game time, in the next frame at the earliest.
inline RoutineWait Seconds(double seconds) {
  return {seconds};
}

/// Waits and then runs the action, if set.
Routine RunAfter(double seconds, std::function<void()> action);

/// Starts an asynchronous operation and returns the argument of its callback:
/// `const auto level = co_await Result<LevelPtr>([=](auto done) { manager->LoadLevel(id, done); });`
template <class T>
class Result {
 public:
  explicit Result(const std::function<void(std::function<void(T)>)>& start) {
    start([state = _state](T value) {
      state->Value = std::move(value);
      state->IsThere = true;
    });
  }
  bool await_ready() const { return _state->IsThere; }
  void await_suspend(Routine::Promise routine) const {
    *routine.promise().Waiting = {routine, 0, std::shared_ptr<const bool>(_state, &_state->IsThere)};
  }
  T await_resume() const { return std::move(*_state->Value); }

 private:
  struct State {
    std::optional<T> Value;
    bool IsThere = false;
  };
  std::shared_ptr<State> _state = std::make_shared<State>();
};

/// Starts an asynchronous operation and waits for its callback:
/// `co_await Completion([=](auto done) { popup->Show(done); });`
inline Result<bool> Completion(const std::function<void(std::function<void()>)>& start) {
  return Result<bool>([&](std::function<void(bool)> done) { start([done] { done(true); }); });
}
