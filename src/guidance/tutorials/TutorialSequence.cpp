/*
 * Runs one tutorial step from its start data to its cleanup. The start can pass through several
 * waits in a row: for a level package, for the step to appear, for an intercepted popup to open,
 * and for the dimming and the first action. The request in `_trigger` is shared with the view
 * manager, so the flag that a step sets after showing the popup also decides what happens to that
 * popup at the end of the tutorial. Cleanup drops the request and the view, so a step needs new
 * start data before it can run again.
 */
#include "guidance/tutorials/TutorialSequence.h"

#include "framework/core/SafeInvoke.h"
#include "guidance/tutorials/TutorialExtension.h"
#include "guidance/tutorials/TutorialOverlayController.h"
#include "level/rules/ai/AiAutomation.h"
#include "presentation/popups/KQPopupAccessor.h"

namespace {
/// Delay in seconds after the step has shown a popup, so that the popup can open.
constexpr float PopupOpeningTime = 0.75f;
}  // namespace

void TutorialStep::Describe(Fields& fields) {
  NarrativeStep::Describe(fields);
  fields("DelaySecondsUntilVignetteAndFirstStepStart", DelaySecondsUntilVignetteAndFirstStepStart);
  fields("DisableVignette", DisableVignette);
  fields("ShowInterceptedPopup", ShowInterceptedPopup);
  fields("WaitOnUpdatePackageName", WaitOnUpdatePackageName);
}

// Extensions of other kinds are skipped, so only tutorial extensions can veto the step or its
// dimming.
std::vector<std::shared_ptr<TutorialExtension>> TutorialStep::TutorialExtensions() const {
  std::vector<std::shared_ptr<TutorialExtension>> result;
  for (const auto& extension : GetAllExtensions()) {
    if (auto own = std::dynamic_pointer_cast<TutorialExtension>(extension)) result.push_back(std::move(own));
  }
  return result;
}

// Data of another type leaves `_trigger` as it was. After a cleanup that is null, and `StartStep`
// then skips the step.
void TutorialStep::SetStepData(const StartStepData& data) {
  NarrativeStep::SetStepData(data);
  if (const auto* own = dynamic_cast<const StartTutorialStepData*>(&data)) _trigger = own->TriggerData;
}

void TutorialStep::StartStep(const StartStepData& data) {
  SetStepData(data);
  _tutorialView = dynamic_cast<ITutorialViewManager*>(data.View);
  const auto extensions = TutorialExtensions();
  // The order matters: `_trigger` is dereferenced only once it is known to be set. Without
  // tutorial extensions `all_of` is true, so the view and the request are enough.
  const bool mayRun = _tutorialView && _trigger && std::ranges::all_of(extensions, [this](const auto& each) {
                        return each->AllowsStepToRun(*_trigger);
                      });
  // A step that may not run reports at once that it can be left, before anything is prepared. The
  // callback is copied, so it survives even if the call replaces the member.
  if (!mayRun) return SafeInvoke(Action(OnCanExitStepAction));
  const auto start = [this] {
    PrepareStepForStart();
    RunIfStillActive(DelaySecondsUntilAppear, [this] { DelayedStartStep(); });
  };
  TutorialOverlayController* overlay = _tutorialView->GetOverlayController();
  // Dimming from an earlier step would otherwise stay up during the wait, or throughout a step
  // that wants none.
  if (overlay && (DisableVignette || !WaitOnUpdatePackageName.empty())) overlay->HideVignette();
  if (WaitOnUpdatePackageName.empty()) return start();
  _isDoneWaitingOnUpdatePackage = false;
  // The package may arrive after the step has ended or been destroyed. The weak pointer is
  // therefore locked before any member is used, and the lock keeps the step alive while `start`
  // runs.
  _tutorialView->WaitOnUpdatePackageType(WaitOnUpdatePackageName, [this, weak = weak_from_this(), start] {
    const auto self = weak.lock();
    if (!self || !IsActive(View)) return;
    _isDoneWaitingOnUpdatePackage = true;
    start();
  });
}

void TutorialStep::PrepareStepForStart() {
  NarrativeStep::PrepareStepForStart();
  if (auto* level = _tutorialView->GetLevelInteractions()) level->ReadyForTutorial();
  const Handle popup = _trigger->OptionalSwizzledPopup;
  // Covers a popup that was already on screen when this step began; `DelayedStartStep` prepares
  // one that it shows itself.
  if (_trigger->DidDisplaySwizzledPopup && popup) popup->PrepareForTutorials();
}

void TutorialStep::DelayedStartStep() {
  const Action play = [this] {
    RunIfStillActive(DelaySecondsUntilVignetteAndFirstStepStart, [this] {
      ShowVignette();
      PlayStep();
    });
  };
  const Handle popup = _trigger->OptionalSwizzledPopup;
  KQPopupAccessor* layer = KQPopupAccessor::Instance();
  // Without a popup to show, only the step's own delay applies. Otherwise the opening time comes
  // first: with a delay of 0.5, the dimming starts 0.75 + 0.5 = 1.25 seconds after the popup is
  // shown.
  if (!ShowInterceptedPopup || _trigger->DidDisplaySwizzledPopup || !popup || !layer) return play();
  layer->Unblock();
  layer->ShowPopup(popup.Get(), true);
  // Keeps the popup from being shown a second time, here or in the manager's
  // `CleanUpFromSequence`.
  _trigger->DidDisplaySwizzledPopup = true;
  popup->PrepareForTutorials();
  RunIfStillActive(PopupOpeningTime, play);
}

void TutorialStep::ShowVignette() const {
  const auto extensions = TutorialExtensions();
  TutorialOverlayController* overlay = _tutorialView->GetOverlayController();
  const bool isAllowed = !DisableVignette && std::ranges::all_of(extensions, [](const auto& each) {
    return each->AllowsVignette();
  });
  if (overlay && isAllowed) overlay->DisplayVignetteWithPlacements();
}

std::unique_ptr<NarrativeExtension::StartExtensionData> TutorialStep::MakeStartExtensionData(
    NarrativeExtension& extension) {
  auto data = std::make_unique<TutorialExtension::StartTutorialExtensionData>();
  data->View = View;
  data->DoneAction = MakeDoneAction(extension);
  data->Trigger = _trigger;
  return data;
}

void TutorialStep::Cleanup(bool isAnimated) {
  // Both members are emptied before they are used, so a repeated cleanup skips these blocks. A
  // popup that is still running keeps its tutorial state here; the manager resets it when the
  // tutorial ends.
  if (const auto trigger = std::exchange(_trigger, nullptr)) {
    const Handle popup = trigger->OptionalSwizzledPopup;
    if (trigger->DidDisplaySwizzledPopup && popup && !popup->IsRunning()) popup->CleanupFromTutorials();
  }
  if (ITutorialViewManager* view = std::exchange(_tutorialView, nullptr)) {
    if (auto* level = view->GetLevelInteractions()) level->DoneForTutorial();
    TutorialOverlayController* overlay = view->GetOverlayController();
    if (overlay && overlay->CutoutPlane) overlay->CutoutPlane->RemoveVignetteCutouts();
  }
  _isDoneWaitingOnUpdatePackage = false;
  NarrativeStep::Cleanup(isAnimated);
}

void TutorialSequence::Describe(Fields& fields) {
  NarrativeSequence::Describe(fields);
  fields("ConceptKey", ConceptKey);
  fields("ConnectedLevelID", ConnectedLevelID);
  fields("TriggerPoint", TriggerPoint);
  fields("ConditionalTriggerOptions", ConditionalTriggerOptions);
  fields("ShouldBlockInteractions", ShouldBlockInteractions);
}

void TutorialSequenceRunner::ForceQuit() {
  // Lifts the ban on AI moves that `TutorialViewManager::Attempt` sets when a tutorial starts.
  AiAutomation::Instance().SetMayPlay(true);
  NarrativeSequenceRunner::ForceQuit();
}
