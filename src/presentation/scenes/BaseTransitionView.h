#pragma once

#include <functional>

#include "engine/core/Component.h"

/// What covers the screen while scenes change. The transition controller shows and removes it.
class BaseTransitionView : public Component {
 public:
  using Action = std::function<void()>;

  /// Covers the screen, then calls the action.
  virtual void Play(Action onAllowedToChangeScene, bool displayImmediately);
  /// Uncovers the screen, then calls the action.
  virtual void Exit(Action onDoneExiting);
  void Delay(Action action, float time);
};

/// One that is there at once.
class TransitionView : public BaseTransitionView {
 public:
  static constexpr const char* ClassName = "TransitionView";
};

/// Turns while the player waits.
class StatusWheelIndicator : public Component {
 public:
  static constexpr const char* ClassName = "StatusWheelIndicator";
  void Enable(bool shouldShow);
};
