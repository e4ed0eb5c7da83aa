#pragma once

#include <functional>

#include "engine/core/Component.h"

/// Covers the screen during a change of scene. Shown and removed by the transition controller.
class BaseTransitionView : public Component {
 public:
  using Action = std::function<void()>;

  /// Covers the screen and then runs the action.
  virtual void Play(Action onAllowedToChangeScene, bool displayImmediately);
  /// Uncovers the screen and then runs the action.
  virtual void Exit(Action onDoneExiting);
};

/// A view without an animation.
class TransitionView : public BaseTransitionView {
 public:
  static constexpr const char* ClassName = "TransitionView";
};

/// Fades the `UiGroup` on its object in and out.
class FadingTransitionView : public BaseTransitionView {
 public:
  static constexpr const char* ClassName = "FadingTransitionView";
  /// Seconds.
  float Duration = 0.25f;

  void Describe(Fields& fields) override;
  void Play(Action onAllowedToChangeScene, bool displayImmediately) override;
  void Exit(Action onDoneExiting) override;

 protected:
  void OnFrame() override;
  void OnDisable() override;

 private:
  void SetAlpha(float alpha);

  bool _isExiting = false;
  float _alpha = 0;
  Action _onDone;
};

/// A rotating progress indicator.
class StatusWheelIndicator : public Component {
 public:
  static constexpr const char* ClassName = "StatusWheelIndicator";
  void Enable(bool shouldShow);
};
