#pragma once

#include <memory>
#include <vector>

#include "level/engine/board/CellElement.h"
#include "level/match3/input/LevelMoveValidationWorker.h"

class AreaEvent;

/// Result of a possible swap.
struct SwapMoveResult {
  /// The two pieces; the first one is that of the starting cell.
  std::vector<CellElementPtr> SwappedElements;
  /// Either the special effect of the swap or its matches.
  std::vector<std::shared_ptr<AreaEvent>> Events;
};

/// Validates boards of levels with swaps, and lists possible swaps for computer players.
class SwapLevelValidationWorker : public LevelMoveValidationWorker {
 public:
  KIND(SwapLevelValidationWorker, LevelMoveValidationWorker)
  SwapLevelValidationWorker();
  bool AssertNoMatches() override;
  std::vector<Cell*> AssertOneValidMove() override { return SearchForOneRandomValidSwapMove(true); }
  bool RemoveMatchesOnInvalidBoard() override;

  std::vector<Cell*> SearchForOneRandomValidSwapMove(bool allowDirectEditingOfTheBoardDuringValidation);
  /// Without directions, each pair of neighbours is checked once.
  std::vector<SwapMoveResult> GetAllPossibleMoves(std::vector<int> directions,
                                                  bool allowDirectEditingOfTheBoardDuringValidation);
};
