#pragma once

#include <functional>
#include <string>

#include "engine/animation/Animator.h"

/// Plays a popup's close state and reports its end. Part of its popup.
class PopupAnimator : public Describable {
 public:
  using Action = std::function<void()>;
  enum class State { Open, Close };

  Handle<Animator> Animate;
  /// Names of the states, where they aren't the usual ones.
  std::string OptionalEnter, OptionalExit;
  int StateOpen = 0, StateClose = 0;

  void Describe(Fields& fields) override;
  void InitializeAnimator();
  /// Without such a state the completion runs at once, so that the popup can still be closed.
  void PlayAnimation(State state, Action completion);
  /// Ends a running close state at once, completion and all.
  void Finish();
  void Clean() { _queuedCompletion = nullptr; }

 private:
  void HandleStateExit(int state);
  Action _queuedCompletion;
  Subscription _exits;
};
