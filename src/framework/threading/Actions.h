#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "framework/core/SafeInvoke.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "framework/threading/TaskQueue.h"

/// Wrappers for actions that several events may trigger.
class Actions {
 public:
  /// Runs the target only on the first call. Use `RunOnce<int>(...)` for an action with an argument.
  template <class... Args>
  static std::function<void(Args...)> RunOnce(std::type_identity_t<std::function<void(Args...)>> target) {
    return [held = std::make_shared<std::function<void(Args...)>>(std::move(target))](Args... args) {
      SafeInvoke(std::exchange(*held, nullptr), args...);
    };
  }

  /// Runs the target on the first call, or onTimeout if there is no call in time. Only one of them runs,
  /// once. Main thread only.
  static std::function<void()> TimeoutWrapper(std::function<void()> target, int64_t timeoutMilliseconds,
                                              std::function<void()> onTimeout) {
    struct Race {
      std::function<void()> Target, OnTimeout;
      Subscription Timer;
    };
    const auto race = std::make_shared<Race>(Race{std::move(target), std::move(onTimeout), {}});
    // The timer keeps the state alive, so the timeout also works if the returned function is destroyed.
    race->Timer = TaskQueue::AddDelayedAction(
        [race] {
          race->Target = nullptr;
          SafeInvoke(std::exchange(race->OnTimeout, nullptr));
        },
        static_cast<float>(timeoutMilliseconds) / 1000);
    return [race] {
      race->OnTimeout = nullptr;
      const auto target = std::exchange(race->Target, nullptr);
      race->Timer.Reset();
      SafeInvoke(target);
    };
  }

  /// Runs the target once, when the application next returns to the foreground, provided that the caller has
  /// kept the subscription.
  [[nodiscard]] static Subscription RunOnUnPause(std::function<void()> target) {
    return ApplicationLifecycle::ApplicationPauseListeners.Listen(
        [once = RunOnce<>(std::move(target))](bool isPaused) {
          if (!isPaused) once();
        });
  }
};
