/*
 * Connects the buttons of a popup to guarded actions and runs its closing. `Answer` lets one
 * action through per display, `Close` signals the layer once, and `DoCloseAnimation` plays the
 * animator's exit and then calls the hooks and the layer's completion.
 */
#include "presentation/popups/Popup.h"

#include "context/Debugging.h"
#include "engine/core/EngineObject.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "presentation/scenes/BaseSceneContentLoader.h"

void Popup::Describe(Fields& fields) {
  fields("PopupAnimator", PopupAnimator);
  fields("CloseButton", CloseButton);
  fields("DelayBeforeOpen", DelayBeforeOpen);
  fields("AllowsDisplayBehindOtherPopups", AllowsDisplayBehindOtherPopups);
}

void Popup::OnFirstFrame() {
  if (!PopupAnimator.Animate) PopupAnimator.Animate = GetComponent<Animator>();
  PopupAnimator.InitializeAnimator();
  OnAnswer(CloseButton, [this] { Back(); });
  // Comes last, so that a subclass can replace the close button's action with its own.
  OnStart();
}

void Popup::Close() {
  if (std::exchange(_isClosed, true)) return;
  OnCloseCompletion();
}

void Popup::GoBack() {
  if (AllowsBackKey()) Answer([this] { Back(); });
}

void Popup::Answer(const Action& action) {
  if (!CanAnswer()) return;
  // Set before the action runs, so that a second tap during the action is ignored and the action
  // itself can call `AskAgain`.
  _isAnswered = true;
  try {
    SafeInvoke(action);
  } catch (...) {
    // Otherwise all buttons would stay without effect.
    AskAgain();
    throw;
  }
}

void Popup::OnAnswer(const Handle<Button>& button, Action action) {
  Connect(button, [this, action = std::move(action)] { Answer(action); });
}

void Popup::OnTap(const Handle<Button>& button, Action action) {
  Connect(button, [this, action = std::move(action)] {
    if (CanAnswer()) SafeInvoke(action);
  });
}

void Popup::Connect(const Handle<Button>& button, Action action) {
  if (!button) return;
  // Drops the old subscription; otherwise one click would run both actions.
  std::erase_if(_buttons, [&](const auto& known) { return known.first == button; });
  _buttons.emplace_back(button, button->Clicked.Listen(std::move(action)));
}

void Popup::Clean() {
  PopupAnimator.Clean();
  IsOpening = IsClosing = false;
}

bool Popup::DoCloseAnimation(bool isBeingBacklogged, Action completion) {
  // The new completion is dropped here. The one passed when the animation started still runs.
  if (IsClosing) return true;
  Action end = [this, isBeingBacklogged, completion = std::move(completion)] {
    DidHideAnimation(isBeingBacklogged);
    SafeInvoke(completion);
    // The popup may have been closed while it was moving to the backlog.
    isBeingBacklogged && !_isClosed ? DidHide() : DidClose();
    IsClosing = false;
  };
  // An inactive popup has no animation to wait for, so its end is reported immediately.
  if (!Object().IsActive()) {
    end();
    return true;
  }
  // Set before playing: without a close state, `PlayAnimation` runs `end` immediately, and setting
  // the flag afterwards would leave it true.
  IsClosing = true;
  PopupAnimator.PlayAnimation(PopupAnimator::State::Close, std::move(end));
  return true;
}

void FullScreenPopup::ShowSceneBelow(bool isShown) {
  using Debugging = KQConstants::Debugging;
  if (!Debugging::IsUsingPersistantOption(Debugging::EnableStorePerformanceFix)) return;
  if (BaseSceneContentLoader* scene = BaseSceneContentLoader::GetLoader()) scene->ShowCullableItems(isShown);
}

void FullScreenPopup::WillHide() {
  ShowSceneBelow(true);
}

void FullScreenPopup::DidOpen() {
  // The scene is hidden only after the opening, because until then it can be seen around the
  // popup.
  ShowSceneBelow(false);
  Popup::DidOpen();
}
