#pragma once

#include <functional>
#include <string>

#include "engine/animation/Animator.h"

/// Plays the close animation of a popup and calls back at its end. Part of the popup.
class PopupAnimator : public Describable {
 public:
  using Action = std::function<void()>;
  enum class State { Open, Close };

  Handle<Animator> Animate;
  /// Names of the animator's states, if they differ from the standard ones.
  std::string OptionalEnter, OptionalExit;
  int StateOpen = 0, StateClose = 0;

  void Describe(Fields& fields) override;
  void InitializeAnimator();
  /// If there is no such state, the completion runs immediately, so that the popup can still be closed.
  void PlayAnimation(State state, Action completion);
  /// Runs the completion of a running close animation immediately.
  void Finish();
  void Clean() { _queuedCompletion = nullptr; }

 private:
  void HandleStateExit(int state);
  Action _queuedCompletion;
  Subscription _exits;
};
