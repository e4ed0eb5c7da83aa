/*
 * Plays swaps for the computer by sending touch pings. The responder supplies a scorer for the
 * toddler level only and null for other levels; the scorer offers at most one move, built from the
 * two cells that the validation worker returns.
 */
#include "level/match3/input/SwapAiResponder.h"

#include "level/engine/session/CellPositionInputEvent.h"
#include "level/engine/session/Ping.h"
#include "level/match3/input/SwapLevelValidationWorker.h"

void SwapAiMove::DoMove(ILevelSessionAccessor& accessor) {
  if (Cells.empty()) throw std::runtime_error(NoMovesExceptionMessage);
  TouchState state = TouchState::Began;
  for (const Cell* cell : Cells) {
    accessor.GetCallbacks().Ping(
        std::make_shared<InputPing>(CellPositionInputEvent::Make(cell->GetPosition(), state, Point())));
    // Only the first touch puts the finger down; the later ones continue the same drag.
    state = TouchState::Mid;
  }
}

IAiMoveScorer::Moves SwapToddlerAiScorer::ComputeAllPossibleMoves(ILevelSessionAccessor& accessor) {
  const std::vector<Cell*> cells =
      accessor.GetWorker<SwapLevelValidationWorker>()->SearchForOneRandomValidSwapMove(true);
  if (cells.size() < 2) return {};
  return {std::make_shared<SwapAiMove>(std::vector<Cell*>{cells[0], cells[1]})};
}

std::shared_ptr<IAiMoveScorer> SwapAiResponder::GetMoveScorer(const std::string& level) {
  return level == AiLevelToddler ? std::make_shared<SwapToddlerAiScorer>() : nullptr;
}
