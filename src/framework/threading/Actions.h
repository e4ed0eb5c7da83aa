#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "framework/core/SafeInvoke.h"
#include "framework/threading/ApplicationLifecycle.h"

/// Wraps actions that several events may call.
class Actions {
 public:
  /// Runs the target on the first call only. As `RunOnce<int>(...)` for an action with a number.
  template <class... Args>
  static std::function<void(Args...)> RunOnce(std::type_identity_t<std::function<void(Args...)>> target) {
    return [held = std::make_shared<std::function<void(Args...)>>(std::move(target))](Args... args) {
      SafeInvoke(std::exchange(*held, nullptr), args...);
    };
  }

  /// Runs the target once, when the application next comes back to the front, if the caller still keeps the
  /// subscription.
  [[nodiscard]] static Subscription RunOnUnPause(std::function<void()> target) {
    return ApplicationLifecycle::ApplicationPauseListeners.Listen(
        [once = RunOnce<>(std::move(target))](bool isPaused) {
          if (!isPaused) once();
        });
  }
};
