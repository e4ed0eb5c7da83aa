/*
 * Presents the chat pages of a delivery's narrative sequence above the scene, with a dimmer and a
 * shared next button. A request for a page waits until no popup is active, fades the dimmer in if
 * needed, waits for the configured delay and then opens the popup that fits the number of chats.
 * Since the run can end during these waits, SequenceRunner is checked again along the way. The end
 * of a run, normal or aborted, resets the button, controller and dimmer in CleanUpFromSequence.
 */
#include "guidance/story/DeliveryNarrativeViewManager.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "presentation/popups/KQPopupAccessor.h"

DeliveryCharacterChatPageView* DeliveryNarrativeOverlayController::DisplayPageView(size_t chatCount) {
  // The number of chats selects the prefab: two chats load "2_DeliveryCharacterChatPageView".
  // Other counts than 1 to 3 end in the error below.
  Popup* popup = chatCount >= 1 && chatCount <= 3
                     ? MakePopupPrefab(std::to_string(chatCount) + "_DeliveryCharacterChatPageView")
                     : nullptr;
  auto* page = dynamic_cast<DeliveryCharacterChatPageView*>(popup);
  if (!page) {
    Logger("DeliveryNarrativeOverlayController").Error("Display Page View popup Error {}", chatCount);
    return nullptr;
  }
  ShowPopup(page, true);
  return page;
}

void DeliveryNarrativeViewManager::Describe(Fields& fields) {
  fields("Dimmer", Dimmer);
  fields("NextButtonContainer", NextButtonContainer, FieldRule::Required);
  fields("NextButton", NextButton, FieldRule::Required);
  fields("Controller", Controller, FieldRule::Required);
  fields("TimeBeforeStartPageView", TimeBeforeStartPageView);
}

void DeliveryNarrativeViewManager::OnCreate() {
  // The first instance stays in charge, and a later one destroys itself without touching the
  // button or dimmer.
  if (_instance) return Object().Destroy();
  _instance = this;
  NextButtonContainer->SetActive(false);
  if (Dimmer) Dimmer->Prepare(Dimmer->VignetteFadeTime);
}

void DeliveryNarrativeViewManager::RunNarrativeSequence(std::shared_ptr<NarrativeSequence> sequence,
                                                        Action onDone) {
  // The old run must end before the new one starts, because its cleanup sets SequenceRunner to
  // null and hides the button. Its completion action is not called.
  if (SequenceRunner) SequenceRunner->ForceQuit();
  auto run = std::make_shared<ActiveSequenceData>();
  run->Sequence = std::move(sequence);
  run->OnSequenceCompletedAction = std::move(onDone);
  Play(std::move(run), std::make_shared<NarrativeStep::StartStepData>());
}

void DeliveryNarrativeViewManager::DisplayCharacterChatViewPage(const std::vector<ChatViewData>& chats,
                                                                Action doneAction) {
  const Action show = [this, chats, doneAction = std::move(doneAction)] {
    StartDelayedAction(TimeBeforeStartPageView, [this, chats, doneAction] { ShowPage(chats, doneAction); });
  };
  StartRoutine(RunAfterPopups(SequenceRunner, [this, show] {
    // A dimmer that is still active from an earlier page is not faded in again, so the page
    // follows after the delay alone.
    if (Dimmer && !Dimmer->IsActive()) {
      Dimmer->AnimateVignetteIn(show);
    } else {
      show();
    }
  }));
}

// Both parameters are taken by value, because the routine outlives the call. Holding the runner
// also keeps its address from being reused, so the final comparison cannot mistake a new run for
// the old one.
Routine DeliveryNarrativeViewManager::RunAfterPopups(std::shared_ptr<NarrativeSequenceRunner> runner,
                                                     Action action) {
  // At least one frame, since the next waiting popup opens only after the current one has closed.
  do {
    co_await NextFrame();
    const PopupController* popups = KQPopupAccessor::Instance();
    _isCovered = popups && popups->GetActivePopup();
  } while (_isCovered);
  // The chat may have ended in the meantime.
  if (runner == SequenceRunner) action();
}

void DeliveryNarrativeViewManager::ShowPage(const std::vector<ChatViewData>& chats,
                                            const Action& doneAction) {
  // The run may have ended while the dimmer was fading in.
  if (!SequenceRunner) return;
  const Handle page = Controller->DisplayPageView(chats.size());
  // Reporting completion at once keeps the caller from waiting for a page that will not appear.
  if (!page) return SafeInvoke(doneAction);
  _next = NextButton->Clicked.Listen([this, page] {
    // Hiding the button first prevents further clicks while the page fades out.
    NextButtonContainer->SetActive(false);
    if (page) page->Close();
  });
  page->DisplayChats([this] { NextButtonContainer->SetActive(true); }, chats, doneAction);
}

void DeliveryNarrativeViewManager::RespondToSequenceIsDone(const ActiveSequencePtr& sequence) {
  if (sequence) SafeInvoke(sequence->OnSequenceCompletedAction);
}

void DeliveryNarrativeViewManager::CleanUpFromSequence(const ActiveSequencePtr&) {
  _next.Reset();
  // The members are checked because this also runs from OnDestroy, when they may already be gone.
  if (NextButtonContainer) NextButtonContainer->SetActive(false);
  if (Controller) Controller->CleanUpFromSequence();
  if (Dimmer) Dimmer->AnimateVignetteOut();
  // Pending page requests compare against this member, so clearing it cancels them.
  SequenceRunner = nullptr;
}
