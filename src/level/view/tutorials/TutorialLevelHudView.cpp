/*
 * Connects tutorials with the running level: it lets them lock cells, wait for moves or packages,
 * cut holes around boosters and ask for facts about the level. Attach looks up the HUD and the
 * board, and until then the calls that need them do nothing or return empty results. Update
 * packages drive the waits and also offer a reminder in the middle of the level. ReadyForTutorial
 * and DoneForTutorial lock and unlock the level, while CleanUpTutorial also drops the pending
 * waits.
 */
#include "level/view/tutorials/TutorialLevelHudView.h"

#include "framework/core/SafeInvoke.h"
#include "guidance/tutorials/TutorialConceptOptions.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "level/engine/profiles/RequiredLevelDataProfile.h"
#include "level/engine/session/ILevelSessionAccessor.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/match3/boosters/BoosterUsedUpdate.h"
#include "level/match3/input/SwapInputWorker.h"
#include "level/rules/session/KQSessionProfile.h"
#include "level/rules/session/KQSwapInputProcessorMechanic.h"
#include "level/view/board/CellContainer.h"
#include "level/view/board/KQBoardView.h"
#include "level/view/board/SwapViewExtension.h"
#include "level/view/content/ContentAccessor.h"
#include "level/view/hud/HudView.h"

TutorialLevelHudView::TutorialLevelHudView() {
  // Failed swaps don't count as a move, so a waiting tutorial goes on waiting.
  Packages.On<SwapUpdatePackage>([this](const auto& swap) {
    if (swap.IsSuccessfulSwap) OnMove();
  });
  Packages.On<BoosterUsedUpdate>([this](const auto&) { OnMove(); });
  Packages.On<MoveUpdate>([this](const auto& moves) { OnMovesUpdate(moves); });
}

// The action is taken out of its member before it runs. It can therefore clear the member or
// register a follow-up without destroying the function that is being executed.
void TutorialLevelHudView::Run(Action& action) {
  SafeInvoke(std::exchange(action, nullptr));
}

// Packages

bool TutorialLevelHudView::IsAwaited(const BaseUpdatePackage& package) const {
  // An empty name means that nothing is awaited.
  return !_lookForType.empty() && _lookForType == package.GetKind().Name();
}

// Accepts the awaited package in addition to those with a handler. Otherwise a package without one
// would not reach DoUpdateOnView and the wait would not end.
bool TutorialLevelHudView::DoesViewRespondToPackage(const BaseUpdatePackage& package) const {
  return IsAwaited(package) || ModuleView::DoesViewRespondToPackage(package);
}

bool TutorialLevelHudView::DoUpdateOnView(const WatcherPtr& watcher) {
  if (IsAwaited(*watcher->Package)) {
    // Cleared before the action runs, because the action may start the next wait. Clearing it
    // afterwards would erase that one.
    _lookForType.clear();
    Run(_onFindType);
  }
  // This view may have no handler for the awaited package.
  if (!ModuleView::DoUpdateOnView(watcher)) watcher->MarkCompleted();
  return true;
}

void TutorialLevelHudView::WaitOnUpdatePackageType(const std::string& className, Action action) {
  // There is room for one wait: a new call replaces the type and action of an earlier one.
  _lookForType = className;
  _onFindType = std::move(action);
}

void TutorialLevelHudView::OnMovesUpdate(const MoveUpdate& moves) {
  const ILevelSessionAccessor* session = GetLevelSessionAccessor();
  const auto* hud = Accessor ? Accessor->GetActiveModule<HudView>() : nullptr;
  // Replays and levels that have already had their reminder are left out.
  if (_hasSeenReminderThisLevel || !session || !hud || hud->IsAnInstantReplay) return;
  const auto level = std::dynamic_pointer_cast<const KQSessionProfile>(session->GetLevelProfile());
  if (!level) return;
  LevelConditionalTriggerDeterminationData facts = GetLevelFacts();
  facts.NumMovesAtNow = moves.Moves;
  // The level's own concept is tried first, then the general booster reminder. The first one that
  // triggers ends the search and is remembered. If neither triggers, both are tried again at the
  // next update of the moves.
  for (const std::string& idea :
       {level->TutorialProfile ? level->TutorialProfile->InLevelTutorialConcept : "",
        std::string(TutorialConceptOptions::GenericMidGameBoosterReminder)}) {
    if (idea.empty()) continue;
    _hasSeenReminderThisLevel =
        TutorialViewManager::AttemptToTriggerTutorial(std::make_shared<LevelTutorialTriggerExecutionData>(
            TutorialTriggerPoints::MidLevel, idea, this, facts));
    if (_hasSeenReminderThisLevel) return;
  }
}

LevelConditionalTriggerDeterminationData TutorialLevelHudView::GetLevelFacts() const {
  const ILevelSessionAccessor* session = GetLevelSessionAccessor();
  // Without a session the facts are empty rather than an error.
  if (!session) return {};
  return {session->GetNodeProfile(), session->GetUniqueLevelId()};
}

ILevelSessionAccessor* TutorialLevelHudView::GetLevelSessionAccessor() const {
  return Accessor ? Accessor->GetCallbacks() : nullptr;
}

// Start and end of a tutorial

void TutorialLevelHudView::Attach() {
  // Once a HUD has been found, later calls keep it. Until then each call looks again.
  if (_hudView || !Accessor) return;
  _hudView = Accessor->GetActiveModule<HudView>();
  _boardView = Accessor->GetActiveModule<KQBoardView>();
}

// Hints and touches are both switched off here, so a tutorial step has to open the cells it needs
// by itself. DoneForTutorial is the counterpart.
void TutorialLevelHudView::ReadyForTutorial() {
  DisableHints(true);
  SetAllBoardPositionsToAllowInteraction(false);
  if (_hudView) _hudView->IsTutorialActive = true;
}

void TutorialLevelHudView::DoneForTutorial() {
  SetAllBoardPositionsToAllowInteraction(true);
  // Resets the static restrictions that a board step may have left, so that swaps are free again
  // however the tutorial ended.
  KQSwapInputProcessorMechanic::EnforceAllowedPositions({}, false, nullptr);
  SwapViewExtension::DisableSwapFailAnimations = false;
  DisableHints(false);
  if (_hudView) _hudView->IsTutorialActive = false;
}

void TutorialLevelHudView::CleanUpTutorial() {
  // SetUpForMidGameBoosterTutorial sets this flag, and DoneForTutorial doesn't reset it.
  if (_hudView) _hudView->AllowFakeBoosterUsage = false;
  DoneForTutorial();
  if (const MidGameBoostersHudView* boosters = GetBoosters()) {
    for (const auto& [id, booster] : boosters->GetBoosterViewsByID()) {
      booster->SetPlayerRequiredTutorialIsActive(false);
    }
  }
  // Dropped so that a later move or package can't call back into a tutorial that has ended.
  _onMove = _onFindType = nullptr;
  _lookForType.clear();
}

// The board

std::shared_ptr<CellContainer> TutorialLevelHudView::GetCellContainer(PositionProfile position) const {
  return _boardView ? _boardView->GetCellView(position) : nullptr;
}

void TutorialLevelHudView::SetAllBoardPositionsToAllowInteraction(bool isAllowed) {
  if (!_boardView) return;
  for (const CellContainerPtr& cell : _boardView->GetAllCellViews()) {
    // Touches are controlled by switching the collider's object on and off. Cells without a
    // collider are skipped.
    if (cell->CellCollider) cell->CellCollider->Object().SetActive(isAllowed);
  }
}

bool TutorialLevelHudView::AllowBoardPositionsToBeSelectable(const Positions& positions) {
  const auto isTouchable = [this](PositionProfile position) {
    const CellContainerPtr cell = GetCellContainer(position);
    return cell && cell->CellCollider;
  };
  // All cells are checked before the first one is opened, so a failure changes nothing. An empty
  // list succeeds.
  if (!std::ranges::all_of(positions, isTouchable)) return false;
  for (const PositionProfile position : positions) {
    GetCellContainer(position)->CellCollider->Object().SetActive(true);
  }
  return true;
}

void TutorialLevelHudView::DisableHints(bool isDisabled) {
  if (_boardView) _boardView->DisableHints(isDisabled);
}

TutorialLevelHudView::Positions TutorialLevelHudView::GetPositionsForElementSets(
    const std::vector<std::string>& keys) const {
  const ContentAccessor* content = ContentAccessor::Instance();
  if (!_boardView || !content || !content->Data) return {};
  const ElementSetProfile& presets = content->Data->ElementPresets;
  std::vector<ElementSet> sets;
  for (const std::string& key : keys) {
    // Keys without a matching preset are skipped, so the search may run with fewer sets than keys.
    if (const ElementSet* set = presets.GetSetByName(presets.GetNameForKey(key))) sets.push_back(*set);
  }
  return _boardView->GetPositionsForElementSets(sets);
}

float TutorialLevelHudView::GetBoardCellSizeMultiplier() const {
  // Callers scale their holes by this length. Without a board it is 0.
  return _boardView ? _boardView->GetLengthOfCell() : 0;
}

// The boosters

MidGameBoostersHudView* TutorialLevelHudView::GetBoosters() const {
  // Each link of this chain may be absent, so callers have to expect null.
  return _hudView && _hudView->HudExtension ? _hudView->HudExtension->MidGameBoosterHud.Get() : nullptr;
}

void TutorialLevelHudView::SetUpForMidGameBoosterTutorial() {
  if (_hudView) _hudView->AllowFakeBoosterUsage = true;
  // DoneForTutorial switches the hints on again.
  DisableHints(true);
}

bool TutorialLevelHudView::DoesAllowBoosterMoves() const {
  // Board steps read this when they set the allowed positions, and pass on the opposite.
  return _hudView && _hudView->AllowFakeBoosterUsage;
}

MidGameBoosterView* TutorialLevelHudView::GetBoosterView(const std::string& id) const {
  const MidGameBoostersHudView* boosters = GetBoosters();
  return boosters ? boosters->GetBoosterViewsByID().Get(id).Get() : nullptr;
}

AnimatedDimmer* TutorialLevelHudView::GetVignette() {
  const TutorialViewManager* view = TutorialViewManager::Instance();
  const TutorialOverlayController* overlay = view ? view->GetOverlayController() : nullptr;
  return overlay ? overlay->CutoutPlane.Get() : nullptr;
}

void TutorialLevelHudView::DisplayShowcaseOnBooster(const std::string& id, float sizeFactor) {
  const MidGameBoosterView* booster = GetBoosterView(id);
  AnimatedDimmer* vignette = GetVignette();
  // The factor is raised to at least 1: 0.8 becomes 1, while 1.5 stays.
  if (booster && vignette) vignette->PrepareVignetteCutout(*booster->GetRect(), std::max(sizeFactor, 1.0f));
}

void TutorialLevelHudView::DisplayShowcaseOnAllBoosters() {
  const MidGameBoostersHudView* boosters = GetBoosters();
  AnimatedDimmer* vignette = GetVignette();
  // Cuts a single hole around the container instead of one for each booster.
  if (boosters && vignette) vignette->PrepareVignetteCutout(*boosters->BoosterContainer->GetRect());
}
