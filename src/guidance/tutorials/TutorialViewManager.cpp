/*
 * Decides whether a request may start a tutorial, plays the selected sequence and afterwards
 * releases what the tutorial held. Requests go through the one registered instance and are refused
 * without it. A set `SequenceRunner` means busy: a further request starts nothing, but can still
 * supply its level. An accepted request travels with both the run and the step data, so changes
 * made by a step are visible at the end. `RespondToSequenceIsDone` records the completion, while
 * `CleanUpFromSequence` resets the overlay and the level and makes room for the next tutorial.
 */
#include "guidance/tutorials/TutorialViewManager.h"

#include "context/KQAnalyticsOptions.h"
#include "engine/resources/ObjectLink.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "guidance/tutorials/TutorialManagerService.h"
#include "level/rules/ai/AiAutomation.h"
#include "meta/catalogue/NodeLocation.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "presentation/popups/KQPopupAccessor.h"

void TutorialViewManager::Describe(Fields& fields) {
  fields("TutorialOverlayController", TutorialOverlayController, FieldRule::Required);
}

void TutorialViewManager::OnCreate() {
  // The first manager stays registered; a later one destroys its own object.
  if (_instance) return Object().Destroy();
  _instance = this;
}

bool TutorialViewManager::WillTriggerTutorial(const std::string& triggerPoint, const std::string& idea,
                                              const LevelConditionalTriggerDeterminationData* level) {
  if (idea.empty() || !_instance) return false;
  const auto concepts = TutorialManagerService::GetTutorialConceptsForTriggerPoint(triggerPoint);
  // The concept must be listed for this trigger point before its sequence is looked up.
  if (std::ranges::find(concepts, idea) == concepts.end()) return false;
  const auto sequence =
      Services::Need<TutorialManagerService>().GetSelectedTutorialSequenceByConceptKey(idea);
  // The lookup uses the concept alone, so the sequence can belong to another trigger point. Such a
  // sequence is rejected here, before its own conditions are checked.
  return sequence && sequence->TriggerPoint == triggerPoint && sequence->ConceptKey == idea &&
         sequence->ConditionalTriggerOptions.AreConditionsMetForTrigger(idea, level);
}

bool TutorialViewManager::AttemptToTriggerTutorial(TutorialTriggerExecutionData request) {
  return Attempt(std::make_shared<TutorialTriggerExecutionData>(std::move(request)));
}

bool TutorialViewManager::AttemptToTriggerTutorial(
    const std::shared_ptr<LevelTutorialTriggerExecutionData>& request) {
  return Attempt(request);
}

bool TutorialViewManager::Attempt(const std::shared_ptr<TutorialTriggerExecutionData>& request) {
  if (!_instance) return false;
  // The request is not queued. Its level is still attached, so a tutorial that began without one
  // can reach it and hand over a postponed wait.
  if (_instance->SequenceRunner) {
    _instance->AttachLevelHud(*request);
    return false;
  }
  if (!WillTriggerTutorial(request->TriggerPoint, request->Concept, request->LevelConditionalData.get()))
    return false;
  // Comes after all checks, so a refused request leaves the AI playing.
  AiAutomation::Instance().SetMayPlay(false);
  _instance->RunTutorialSequence(
      Services::Need<TutorialManagerService>().GetSelectedTutorialSequenceByConceptKey(request->Concept),
      request);
  return true;
}

void TutorialViewManager::AttachLevelHud(const TutorialTriggerExecutionData& request) {
  const auto* inLevel = dynamic_cast<const LevelTutorialTriggerExecutionData*>(&request);
  // A request without a live level keeps the level that is already attached.
  if (!inLevel || !inLevel->TutorialLevelHudView) return;
  _level = inLevel->TutorialLevelHudView;
  _level->Attach();
  if (_pendingUpdatePackageType.empty()) return;
  // The exchanges empty both fields before the level receives the call, so the same wait is not
  // handed over twice.
  _level->WaitOnUpdatePackageType(std::exchange(_pendingUpdatePackageType, {}),
                                  std::exchange(_pendingUpdatePackageAction, nullptr));
}

void TutorialViewManager::RunTutorialSequence(std::shared_ptr<TutorialSequence> sequence,
                                              std::shared_ptr<TutorialTriggerExecutionData> request) {
  // The level is attached before `Play`, because the steps ask for it when they prepare
  // themselves.
  AttachLevelHud(*request);
  if (TutorialOverlayController) {
    // If the caller's UI object is itself a popup, it goes behind the tutorial; otherwise the
    // intercepted popup does, or none if that is null too.
    Popup* shown = dynamic_cast<Popup*>(request->OptionalUIAttachment.Get());
    TutorialOverlayController->PopupBelow = shown ? shown : request->OptionalSwizzledPopup.Get();
  }
  if (sequence->ShouldBlockInteractions && TutorialOverlayController)
    TutorialOverlayController->SetBlocker(true);
  auto run = std::make_shared<TutorialSequenceData>();
  run->Sequence = std::move(sequence);
  // Copied here and moved only below, so the run and the step data point to the same request.
  run->Trigger = request;
  auto step = std::make_shared<TutorialStep::StartTutorialStepData>();
  step->TriggerData = std::move(request);
  Play<TutorialSequenceRunner>(std::move(run), std::move(step));
}

bool TutorialViewManager::IsActive() {
  return _instance && _instance->SequenceRunner && _instance->SequenceRunner->ActiveSequence;
}

void TutorialViewManager::ForceQuitTutorial() {
  if (!_instance) return;
  if (_instance->SequenceRunner) {
    _instance->SequenceRunner->ForceQuit();
  } else {
    // Without a runner there is no run to finish, but the overlay, the level and a postponed wait
    // are still reset. The null sequence ends the cleanup before its popup and follow-up action.
    _instance->CleanUpFromSequence(nullptr);
  }
}

void TutorialViewManager::RespondToSequenceIsDone(const ActiveSequencePtr& sequence) {
  const auto run = std::dynamic_pointer_cast<TutorialSequenceData>(sequence);
  if (!run || !run->Trigger) return;
  const TutorialTriggerExecutionData& request = *run->Trigger;
  MarkSeeOnlyOnceTutorialAsComplete(request.Concept);
  // The mark per level needs a node profile for the location; requests from outside a level get
  // only the general mark.
  if (const auto& level = request.LevelConditionalData; level && level->NodeProfile) {
    MarkOncePerLevelTutorialAsComplete(
        request.Concept, LevelLocation(level->NodeProfile.get(), level->LevelUniqueID).Export());
  }
  AnalyticsParameters parameters;
  parameters.Set("source", run->Sequence->TeamDisplayName);
  if (const auto* tutorial = dynamic_cast<const TutorialSequence*>(run->Sequence.get()))
    parameters.Set("item-name", tutorial->ConceptKey);
  AnalyticsEventService::Send(KQAnalyticsEventOptions::CompletedTutorial, parameters);
  const Handle popup = request.OptionalSwizzledPopup;
  if (request.DidDisplaySwizzledPopup && popup) popup->CleanupFromTutorials();
}

void TutorialViewManager::CleanUpFromSequence(const ActiveSequencePtr& sequence) {
  if (TutorialOverlayController) TutorialOverlayController->Cleanup();
  // The member is cleared before the call, so `GetLevelInteractions` already returns null while
  // the level cleans up.
  if (const Handle level = std::exchange(_level, nullptr)) level->CleanUpTutorial();
  // A wait left over from this tutorial must not reach the level of a later one.
  _pendingUpdatePackageType.clear();
  _pendingUpdatePackageAction = nullptr;
  // Reset first, because the following action may request the next tutorial.
  SequenceRunner = nullptr;
  const auto run = std::dynamic_pointer_cast<TutorialSequenceData>(sequence);
  if (!run || !run->Trigger) return;
  const Handle popup = run->Trigger->OptionalSwizzledPopup;
  KQPopupAccessor* layer = KQPopupAccessor::Instance();
  if (popup && layer) {
    // A popup that no step has shown is shown now, since the caller left that to the tutorial. One
    // that was shown only has its tutorial state reset.
    if (run->Trigger->DidDisplaySwizzledPopup) {
      popup->CleanupFromTutorials();
    } else {
      layer->ShowPopup(popup.Get(), true);
    }
  }
  // Taking the action out of the request makes it run at most once, even if the same run is
  // cleaned up again.
  SafeInvoke(std::exchange(run->Trigger->ActionAfterSuccessfulTutorialCompletionOnly, nullptr));
}

namespace {
PlayerData& GetPlayer() {
  return Services::Need<PlayerManager>().PlayerData();
}
}  // namespace

bool TutorialViewManager::HasSeenLimitedToOneTimeTutorial(const std::string& idea) {
  // The key is the concept followed by the suffix: "Boosters" is stored as
  // "BoostersMap-Scene-Tutorial". An empty concept counts as not seen.
  return !idea.empty() && GetPlayer().TutorialProgress.Get(idea + TUTORIAL_COMPLETED_MAP_KEY);
}

void TutorialViewManager::MarkSeeOnlyOnceTutorialAsComplete(const std::string& idea) {
  if (!idea.empty()) GetPlayer().TutorialProgress.Set(idea + TUTORIAL_COMPLETED_MAP_KEY, true);
}

// Progress is kept for each pair of concept and level, so a tutorial seen in one level can still
// be new in another.
bool TutorialViewManager::HasSeenOncePerLevelTutorial(const std::string& idea, const std::string& level) {
  return !level.empty() && GetPlayer().OtherTutorialProgressData.HasCompleted(idea, level);
}

void TutorialViewManager::MarkOncePerLevelTutorialAsComplete(const std::string& idea,
                                                             const std::string& level) {
  if (!idea.empty() && !level.empty())
    GetPlayer().OtherTutorialProgressData.MarkTutorialCompleted(idea, level);
}

std::shared_ptr<TutorialStep> TutorialViewManager::GetActiveStep() const {
  // Also null if the active step is not a tutorial step, because the cast fails.
  return IsActive() ? std::dynamic_pointer_cast<TutorialStep>(SequenceRunner->ActiveSequence->ActiveStep)
                    : nullptr;
}

std::shared_ptr<TutorialSequence> TutorialViewManager::GetActiveTutorialSequence() const {
  return IsActive() ? std::dynamic_pointer_cast<TutorialSequence>(SequenceRunner->ActiveSequence->Sequence)
                    : nullptr;
}

::TutorialOverlayController* TutorialViewManager::GetOverlayController() const {
  return TutorialOverlayController.Get();
}

// Empty if no tutorial is active, which turns `MarkActiveSeeOnlyOnceTutorialAsComplete` into a
// no-op.
std::string TutorialViewManager::GetActiveConcept() const {
  const auto sequence = GetActiveTutorialSequence();
  return sequence ? sequence->ConceptKey : "";
}

IEmphasisComponentDisplay* TutorialViewManager::GetEmphasisComponentDisplay() const {
  return TutorialOverlayController.Get();
}

void TutorialViewManager::WaitOnUpdatePackageType(const std::string& className, Action action) {
  // An attached level gets the wait directly. Otherwise it is kept for `AttachLevelHud`; there is
  // room for one, so a second call replaces the first.
  if (_level) return _level->WaitOnUpdatePackageType(className, std::move(action));
  _pendingUpdatePackageType = className;
  _pendingUpdatePackageAction = std::move(action);
}

TutorialDirectivePopup* TutorialViewManager::ShowDirectivePopup(const ChatViewData& chat, Action onOpened,
                                                                const AdvancePlacement& placement) {
  // Without an overlay `onOpened` is dropped uncalled, so callers must not rely on it after a null
  // result.
  return TutorialOverlayController
             ? TutorialOverlayController->ShowDirectivePopup(chat, std::move(onOpened), placement)
             : nullptr;
}

void TutorialViewManager::CloseTutorialDirectivePopup() {
  if (TutorialOverlayController) TutorialOverlayController->CloseTutorialDirectivePopup();
}

void TutorialViewManager::EnsureTutorialOverlayRelationToPopups(bool isInFront) {
  if (TutorialOverlayController) TutorialOverlayController->EnsureTutorialOverlayRelationToPopups(isInFront);
}

void TutorialViewManager::MarkActiveSeeOnlyOnceTutorialAsComplete() {
  MarkSeeOnlyOnceTutorialAsComplete(GetActiveConcept());
}

Button* TutorialViewManager::ShowExitConditionButton(Action onPress, const LocalizedText& text,
                                                     const AdvancePlacement& placement) {
  // A null result means that there is no button, so `onPress` can't be what ends the step.
  return TutorialOverlayController
             ? TutorialOverlayController->DisplayExitConditionButton(std::move(onPress), text, placement)
             : nullptr;
}

void TutorialViewManager::CloseExitConditionButton() {
  if (TutorialOverlayController) TutorialOverlayController->CloseExitConditionButton();
}
