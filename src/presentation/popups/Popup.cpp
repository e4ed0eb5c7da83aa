#include "presentation/popups/Popup.h"

#include "engine/core/EngineObject.h"
#include "framework/threading/AsyncSeries.h"
#include "presentation/scenes/DelayedAction.h"

void Popup::Describe(Fields& fields) {
  fields("PopupAnimator", PopupAnimator);
  fields("DelayBeforeOpen", DelayBeforeOpen);
  fields("AllowsDisplayBehindOtherPopups", AllowsDisplayBehindOtherPopups);
}

void Popup::OnFirstFrame() {
  PopupAnimator.InitializeAnimator();
  OnStart();
}

void Popup::Clean() {
  PopupAnimator.Clean();
  IsOpening = IsClosing = false;
}

bool Popup::DoCloseAnimation(bool isBeingBacklogged, Action completion) {
  if (IsClosing) return true;
  Action end = [this, isBeingBacklogged, completion = std::move(completion)] {
    DidHideAnimation(isBeingBacklogged);
    SafeInvoke(completion);
    isBeingBacklogged ? DidHide() : DidClose();
    IsClosing = false;
  };
  if (!Object().IsActive()) {
    end();
    return true;
  }
  IsClosing = true;
  PopupAnimator.PlayAnimation(PopupAnimator::State::Close, std::move(end));
  return true;
}

void Popup::Delay(Action action, float seconds) {
  StartRoutine(RunAfter(seconds, std::move(action)));
}
