/*
 * Keeps one restriction in static fields under one lock. The static setter replaces it as a whole,
 * Act runs its pending check at most once, and GetCellFromEvent filters touched cells against it.
 * The state belongs to the class and not to an instance, so it would outlast a play if the
 * constructor didn't clear it.
 */
#include "level/rules/session/KQSwapInputProcessorMechanic.h"

#include <algorithm>

#include "level/engine/board/BoardCommunicator.h"

std::mutex KQSwapInputProcessorMechanic::_lock;
KQSwapInputProcessorMechanic::Enforcement KQSwapInputProcessorMechanic::_enforcement;

void KQSwapInputProcessorMechanic::EnforceAllowedPositions(std::vector<CellPosition> allowed,
                                                           bool needsInvalidation,
                                                           std::function<void()> onInvalidation) {
  std::lock_guard lock(_lock);
  // The flag is stored inverted: needsInvalidation true gives HasBeenValidated false, which makes
  // the next Act run the check.
  _enforcement = {std::move(allowed), std::move(onInvalidation), !needsInvalidation};
}

bool KQSwapInputProcessorMechanic::Act() {
  Enforcement waiting;
  {
    std::lock_guard lock(_lock);
    if (!_enforcement.HasBeenValidated) {
      waiting = _enforcement;
      // Marked under the same lock as the copy, so a restriction set afterwards keeps its own
      // pending check.
      _enforcement.HasBeenValidated = true;
    }
  }
  // Called without the lock, because the action may set other positions.
  if (!waiting.HasBeenValidated && !IsPossibleSwap(waiting.AllowedPositions) && waiting.InvalidationAction) {
    waiting.InvalidationAction();
  }
  return SwapInputProcessorMechanic::Act();
}

bool KQSwapInputProcessorMechanic::IsPossibleSwap(const std::vector<CellPosition>& positions) const {
  // With one or three cells there is no swap to predict, so the check fails.
  if (positions.size() != 2) return false;
  const BoardLayout& board = GetCommunicator<BoardCommunicator>()->Layout();
  Cell* first = board.GetCellForPosition(positions[0]);
  Cell* second = board.GetCellForPosition(positions[1]);
  return first && second && PredictSwapWithStartingCells(*first, *second);
}

Cell* KQSwapInputProcessorMechanic::GetCellFromEvent(const CellPositionInputEvent* event) const {
  Cell* cell = SwapInputProcessorMechanic::GetCellFromEvent(event);
  if (!cell) return nullptr;
  std::lock_guard lock(_lock);
  const auto& allowed = _enforcement.AllowedPositions;
  return allowed.empty() || std::ranges::find(allowed, cell->GetPosition()) != allowed.end() ? cell : nullptr;
}
