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
};

/// One that is there at once.
class TransitionView : public BaseTransitionView {
 public:
  static constexpr const char* ClassName = "TransitionView";
};

/// Fades its object's group in and out.
class FadingTransitionView : public BaseTransitionView {
 public:
  static constexpr const char* ClassName = "FadingTransitionView";
  /// In seconds.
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

/// Turns while the player waits.
class StatusWheelIndicator : public Component {
 public:
  static constexpr const char* ClassName = "StatusWheelIndicator";
  void Enable(bool shouldShow);
};
