#include "presentation/popups/Popup.h"

#include "context/KQConstants.h"
#include "engine/core/EngineObject.h"
#include "framework/core/SafeInvoke.h"
#include "presentation/scenes/BaseSceneContentLoader.h"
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

namespace {

void ShowSceneBelow(bool isShown) {
  using Debugging = KQConstants::Debugging;
  if (!Debugging::IsUsingPersistantOption(Debugging::EnableStorePerformanceFix)) return;
  if (BaseSceneContentLoader* scene = BaseSceneContentLoader::GetLoader()) scene->ShowCullableItems(isShown);
}

}  // namespace

void FullScreenPopup::WillHide() {
  ShowSceneBelow(true);
}

void FullScreenPopup::DidOpen() {
  ShowSceneBelow(false);
  Popup::DidOpen();
}
