/*
 * Makes the computer's swap pass through the same input path as a finger. The scorer wraps one
 * random valid swap in a move, and `DoMove` sends one touch per cell.
 */
#include "level/match3/input/SwapAi.h"

#include "level/engine/session/CellPositionInput.h"
#include "level/engine/session/Ping.h"
#include "level/match3/input/SwapLevelValidationWorker.h"

void SwapAiMove::DoMove(ILevelSessionAccessor& accessor) {
  if (Cells.empty()) throw std::runtime_error(NoMovesExceptionMessage);
  TouchState state = TouchState::Began;
  for (const Cell* cell : Cells) {
    accessor.GetCallbacks().Ping(
        std::make_shared<InputPing>(CellPositionInputEvent::Make(cell->GetPosition(), state, Point())));
    // Two cells give `Began`, then `Mid`: a drag from the first to the second.
    state = TouchState::Mid;
  }
}

IAiMoveScorer::Moves SwapToddlerAiScorer::ComputeAllPossibleMoves(ILevelSessionAccessor& accessor) {
  const auto cells = accessor.GetWorker<SwapLevelValidationWorker>()->SearchForOneRandomValidSwapMove(true);
  // An empty list of moves avoids a move whose `DoMove` would throw.
  if (cells.size() < 2) return {};
  auto move = std::make_shared<SwapAiMove>();
  move->Cells = cells;
  return {move};
}

std::shared_ptr<IAiMoveScorer> SwapAiResponder::GetMoveScorer(const std::string& level) {
  return level == AiLevelToddler ? std::make_shared<SwapToddlerAiScorer>() : nullptr;
}
