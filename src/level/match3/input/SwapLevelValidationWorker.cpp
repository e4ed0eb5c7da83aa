#include "level/match3/input/SwapLevelValidationWorker.h"

#include <stdexcept>

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/LevelSessionRandomManager.h"
#include "level/match3/input/SwapInputWorker.h"

SwapLevelValidationWorker::SwapLevelValidationWorker() {
  AddRequiredWorker<SwapInputWorker>();
}

bool SwapLevelValidationWorker::AssertNoMatches() {
  SearchOptions options;
  options.ExitOnFirstMatchDiscovery = true;
  return GetCommunicator<MatchCommunicator>()
      ->SearchForMatches(GetCommunicator<BoardCommunicator>()->CellRelationships(), options)
      .empty();
}

bool SwapLevelValidationWorker::RemoveMatchesOnInvalidBoard() {
  if (++_removeAllMatchesAttempts == 300) {
    _removeAllMatchesAttempts = 0;
    return false;
  }
  if (!AssertNoMatches()) throw std::runtime_error("Unable to create a level without any auto-matches");
  _removeAllMatchesAttempts = 0;
  return true;
}

std::vector<Cell*> SwapLevelValidationWorker::SearchForOneRandomValidSwapMove(
    bool allowDirectEditingOfTheBoardDuringValidation) {
  const ICellRelationships& board = GetCommunicator<BoardCommunicator>()->CellRelationships();
  auto& swaps = *GetWorker<SwapInputWorker>();
  std::vector<Cell*> cells = board.GetAllCells();
  LevelSessionRandomManager::Shuffle(cells);
  for (Cell* cell : cells) {
    if (!cell->HasActiveTag<TouchableTag>()) continue;
    for (const int direction : board.GetSearchDirections()) {
      Cell* neighbor = board.GetNeighborFromDirection(*cell, direction);
      if (!neighbor) continue;
      auto move =
          swaps.GetValidSwapMove(*cell, *neighbor, board, allowDirectEditingOfTheBoardDuringValidation, true);
      if (!move.empty()) return move;
    }
  }
  return {};
}

std::vector<SwapMoveResult> SwapLevelValidationWorker::GetAllPossibleMoves(
    std::vector<int> directions, bool allowDirectEditingOfTheBoardDuringValidation) {
  const ICellRelationships& board = GetCommunicator<BoardCommunicator>()->CellRelationships();
  auto& swaps = *GetWorker<SwapInputWorker>();
  if (directions.empty()) directions = board.GetSearchDirections();
  std::vector<Cell*> cells = board.GetAllCells();
  LevelSessionRandomManager::Shuffle(cells);
  std::vector<SwapMoveResult> moves;
  for (Cell* cell : cells) {
    for (const int direction : directions) {
      Cell* neighbor = board.GetNeighborFromDirection(*cell, direction);
      if (!neighbor || !swaps.IsAllowedToSwap(*cell, *neighbor, board)) continue;
      SwapMoveResult move;
      if (auto effect = swaps.GetSwapEffectForSwap(*cell, *neighbor)) {
        move.Events.push_back(std::move(effect));
      } else {
        auto matches = swaps.GetMatchesForSwap(*cell, *neighbor, allowDirectEditingOfTheBoardDuringValidation,
                                               false, false);
        move.Events.assign(matches.begin(), matches.end());
      }
      if (move.Events.empty()) continue;
      for (const Cell* swapped : {cell, neighbor}) {
        move.SwappedElements.push_back(swapped->GetActiveTag<TouchableTag>()->Element->shared_from_this());
      }
      moves.push_back(std::move(move));
    }
  }
  return moves;
}
