/*
 * Checks match-3 boards for matches and possible swaps, and breaks up unwanted matches. The
 * matches come from MatchCommunicator and the rules for swaps from SwapInputWorker; the code here
 * chooses which cells and directions to try. The searches for swaps walk over a shuffled list of
 * cells, so that the result doesn't favour one part of the board. RemoveMatchesOnInvalidBoard
 * exchanges pieces on the real board.
 */
#include "level/match3/input/SwapLevelValidationWorker.h"

#include <algorithm>

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/LevelSessionRandomManager.h"
#include "level/match3/elements/Tile.h"
#include "level/match3/input/SwapInputWorker.h"

SwapLevelValidationWorker::SwapLevelValidationWorker() {
  AddRequiredWorker<SwapInputWorker>();
}

// One match is enough to fail, so the search stops at the first.
bool SwapLevelValidationWorker::AssertNoMatches() {
  SearchOptions options;
  options.ExitOnFirstMatchDiscovery = true;
  return GetCommunicator<MatchCommunicator>()
      ->SearchForMatches(GetCommunicator<BoardCommunicator>()->CellRelationships(), options)
      .empty();
}

bool SwapLevelValidationWorker::RemoveMatchesOnInvalidBoard() {
  // Large boards with few colours almost always contain matches, so these are broken up by exchanging random
  // pieces.
  const ICellRelationships& board = GetCommunicator<BoardCommunicator>()->CellRelationships();
  // The list is built once and holds cells, not pieces, so it can still be used after pieces have
  // been exchanged.
  const std::vector<Cell*> movable = FindAllShuffleAllowedTilesInCells(board.GetAllCells());
  SearchOptions options;
  options.ExitOnFirstMatchDiscovery = true;
  for (int attempt = 0; attempt < 300; ++attempt) {
    const auto matches = GetCommunicator<MatchCommunicator>()->SearchForMatches(board, options);
    if (matches.empty()) return true;
    std::vector<Cell*> matched;
    for (const auto& tag : matches.front()->Elements) {
      Cell* cell = tag->Element->ParentCell;
      if (std::ranges::find(movable, cell) != movable.end()) matched.push_back(cell);
    }
    // None of the matched cells may be shuffled, so no exchange made here could take a piece out
    // of this match.
    if (matched.empty()) return false;
    Cell* from = matched[LevelSessionRandomManager::RandNumber(0, static_cast<int>(matched.size()))];
    Cell* to = movable[LevelSessionRandomManager::RandNumber(0, static_cast<int>(movable.size()))];
    // Exchanging a cell with itself would take its tile out twice. The skipped attempt still
    // counts towards the 300.
    if (from == to) continue;
    const CellElementPtr piece = from->RemoveElement<Tile>();
    from->AddElement(to->RemoveElement<Tile>());
    to->AddElement(piece);
  }
  // The exchanges made so far stay on the board.
  return false;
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
      // Only the starting cell is checked for touch above. The pair is left to GetValidSwapMove,
      // whose empty result means that the next direction is tried.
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
      // An effect takes the place of matches: they are only searched for when the pair has no
      // effect.
      if (auto effect = swaps.GetSwapEffectForSwap(*cell, *neighbor)) {
        move.Events.push_back(std::move(effect));
      } else {
        auto matches = swaps.GetMatchesForSwap(*cell, *neighbor, allowDirectEditingOfTheBoardDuringValidation,
                                               false, false);
        move.Events.assign(matches.begin(), matches.end());
      }
      if (move.Events.empty()) continue;
      // Both cells must have an active TouchableTag here, as the pointer is used unchecked. If the
      // given directions include opposites, a pair can be listed twice, once from each cell.
      for (const Cell* swapped : {cell, neighbor}) {
        move.SwappedElements.push_back(swapped->GetActiveTag<TouchableTag>()->Element->shared_from_this());
      }
      moves.push_back(std::move(move));
    }
  }
  return moves;
}
