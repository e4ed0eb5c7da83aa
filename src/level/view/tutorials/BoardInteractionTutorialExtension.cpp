/*
 * Runs a tutorial step on the board: it cuts holes into the dimmed overlay, and if there are
 * touchable cells, locks the others and waits for a move. The wait ends with the player's move,
 * with a report that the swap is impossible, or with Cleanup. The allowed positions and the switch
 * for failed swap animations are static and shared with the rest of the level, so each of these
 * ways has to reset them.
 */
#include "level/view/tutorials/BoardInteractionTutorialExtension.h"

#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/threading/TaskQueue.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "level/engine/board/SquareLayout.h"
#include "level/rules/ai/AiAutomation.h"
#include "level/rules/session/KQSwapInputProcessorMechanic.h"
#include "level/view/board/CellContainer.h"
#include "level/view/board/SwapViewExtension.h"

namespace {
const Logger logger("BoardInteractionTutorialExtension");
/// In cell sizes. Larger than a cell, because the soft edge is inside the hole.
constexpr float HoleSize = 4 / 3.0f;
}  // namespace

void BoardInteractionTutorialExtension::Describe(Fields& fields) {
  TutorialExtension::Describe(fields);
  fields("TouchableBoardLocations", TouchableBoardLocations);
  fields("ShowcaseBoardLocations", ShowcaseBoardLocations);
  fields("DisabledTouchDirections", DisabledTouchDirections);
  fields("ShowcaseDynamicPresets", ShowcaseDynamicPresets);
}

void BoardInteractionTutorialExtension::Start(TutorialTriggerExecutionData&, Action done) {
  ITutorialLevelInteraction* level = ViewManager->GetLevelInteractions();
  TutorialOverlayController* overlay = ViewManager->GetOverlayController();
  if (!level || !overlay || !Showcase(*level, *overlay)) return TutorialViewManager::ForceQuitTutorial();
  // A step that only shows cells is done at once and leaves touches and hints as they are.
  if (TouchableBoardLocations.empty()) return SafeInvoke(done);

  level->DisableHints(true);
  // All cells are locked first and the touchable ones opened after that. The other way round,
  // these would be locked too.
  level->SetAllBoardPositionsToAllowInteraction(false);
  if (!level->AllowBoardPositionsToBeSelectable(TouchableBoardLocations)) {
    return TutorialViewManager::ForceQuitTutorial();
  }
  SwapViewExtension::DisableSwapFailAnimations = true;
  // The cell exists at this point, because Showcase has already looked up each touchable cell.
  const Vec3 place = level->GetCellContainer(TouchableBoardLocations.front())->CellOffset;
  overlay->ShowPointerWithOptionalClick(place, {}, GetPointerState(), nullptr);
  WaitForMove(*level, std::move(done));
}

bool BoardInteractionTutorialExtension::Showcase(ITutorialLevelInteraction& level,
                                                 TutorialOverlayController& overlay) const {
  Positions shown = TouchableBoardLocations;
  shown.insert(shown.end(), ShowcaseBoardLocations.begin(), ShowcaseBoardLocations.end());
  if (!ShowcaseDynamicPresets.empty()) {
    const Positions found = level.GetPositionsForElementSets(ShowcaseDynamicPresets);
    shown.insert(shown.end(), found.begin(), found.end());
  }
  // Example: cells of length 0.9 get holes of 0.9 * 4 / 3 = 1.2, which reach 0.15 beyond the cell
  // on each side.
  const float size = level.GetBoardCellSizeMultiplier() * HoleSize;
  for (const PositionProfile position : shown) {
    const CellContainerPtr cell = level.GetCellContainer(position);
    // Holes for earlier cells may already be prepared here. The caller ends the tutorial on false.
    if (!cell) return false;
    if (overlay.CutoutPlane) overlay.CutoutPlane->PrepareVignetteCutout(cell->CellOffset, {size, size});
  }
  return true;
}

void BoardInteractionTutorialExtension::WaitForMove(ITutorialLevelInteraction& level, Action done) {
  _isWaitingForPlayerMove = true;
  // Must be incremented before MakeInvalidationAction is called below, which captures the number
  // of the current wait.
  ++_wait;
  AiAutomation::Instance().SetTouchableLocations(std::nullopt);
  // The captured self keeps this step alive for as long as the level holds the callback.
  level.WaitForMove([this, self = shared_from_this(), done = std::move(done)] {
    logger.Trace("Done waiting for move");
    // Cleaned up before done runs, since done may start the next step. A later cleanup would
    // unlock the cells which that step has just locked.
    CleanupMove();
    SafeInvoke(done);
  });
  KQSwapInputProcessorMechanic::EnforceAllowedPositions(
      TouchableBoardLocations, !level.DoesAllowBoosterMoves(), MakeInvalidationAction());
}

std::function<void()> BoardInteractionTutorialExtension::MakeInvalidationAction() {
  return [self = weak_from_this(), wait = _wait] {
    // The work is passed to the task queue because the caller may be on another thread. Only a
    // weak pointer is held, so a pending report doesn't keep an ended step alive. Example: a
    // report from wait 1 that arrives during wait 2 finds 1 != 2 and does nothing.
    TaskQueue::AddTask([self, wait] {
      const auto own = std::dynamic_pointer_cast<BoardInteractionTutorialExtension>(self.lock());
      // The player may have moved, or the tutorial may have ended, in the meantime.
      if (!own || !own->_isWaitingForPlayerMove || own->_wait != wait) return;
      logger.Trace("Validation failed");
      // The added actions run here, before quitting, because Cleanup would drop them unrun.
      own->CleanupMove();
      TutorialViewManager::ForceQuitTutorial();
    });
  };
}

AnimatedTutorialPointer::State BoardInteractionTutorialExtension::GetPointerState() const {
  using State = AnimatedTutorialPointer::State;
  if (TouchableBoardLocations.size() != 2) return State::Pointing;
  // The order of the two cells matters: the swipe goes from the first to the second. A difference
  // that is none of the four directions falls back to pointing.
  switch (SquareDirection::ConvertToDirection(TouchableBoardLocations[1] - TouchableBoardLocations[0])) {
    case SquareDirection::Right:
      return State::SwipingRight;
    case SquareDirection::Left:
      return State::SwipingLeft;
    case SquareDirection::Top:
      return State::SwipingUp;
    case SquareDirection::Bottom:
      return State::SwipingDown;
    default:
      return State::Pointing;
  }
}

void BoardInteractionTutorialExtension::AddDoneWaitingForPlayerMoveAction(Action action) {
  _doneWaitingForPlayerMoveActions.push_back(std::move(action));
}

void BoardInteractionTutorialExtension::CleanupMove() {
  _isWaitingForPlayerMove = false;
  if (TutorialOverlayController* overlay = ViewManager ? ViewManager->GetOverlayController() : nullptr) {
    overlay->CleanUpPointers();
  }
  if (ITutorialLevelInteraction* level = ViewManager ? ViewManager->GetLevelInteractions() : nullptr) {
    level->WaitForMove(nullptr);
    level->SetAllBoardPositionsToAllowInteraction(true);
  }
  KQSwapInputProcessorMechanic::EnforceAllowedPositions({}, false, nullptr);
  SwapViewExtension::DisableSwapFailAnimations = false;
  // The list is emptied before the actions run, so an action may add another one without
  // disturbing the loop. The new one waits for the next move.
  for (const Action& action : std::exchange(_doneWaitingForPlayerMoveActions, {})) SafeInvoke(action);
}

void BoardInteractionTutorialExtension::Cleanup(bool isAnimated) {
  // Also called for steps that were never played.
  if (std::exchange(_isWaitingForPlayerMove, false)) {
    KQSwapInputProcessorMechanic::EnforceAllowedPositions({}, false, nullptr);
    SwapViewExtension::DisableSwapFailAnimations = false;
  }
  _doneWaitingForPlayerMoveActions.clear();
  TutorialExtension::Cleanup(isAnimated);
}
