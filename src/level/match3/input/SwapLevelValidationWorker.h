#pragma once

#include <memory>
#include <vector>

#include "level/engine/board/CellElement.h"
#include "level/match3/input/LevelMoveValidationWorker.h"

class AreaEvent;

/// What one possible swap would do.
struct SwapMoveResult {
  /// The two pieces, first that of the starting cell.
  std::vector<CellElementPtr> SwappedElements;
  /// Either the one effect of the swap, or its matches.
  std::vector<std::shared_ptr<AreaEvent>> Events;
};

/// Checks the board of a level where the player swaps neighbours, and lists the swaps for computer players.
class SwapLevelValidationWorker : public LevelMoveValidationWorker {
 public:
  KIND(SwapLevelValidationWorker, LevelMoveValidationWorker)
  SwapLevelValidationWorker();
  bool AssertNoMatches() override;
  std::vector<Cell*> AssertOneValidMove() override { return SearchForOneRandomValidSwapMove(true); }
  bool RemoveMatchesOnInvalidBoard() override;

  std::vector<Cell*> SearchForOneRandomValidSwapMove(bool allowDirectEditingOfTheBoardDuringValidation);
  /// Without directions, each pair of neighbours is looked at once.
  std::vector<SwapMoveResult> GetAllPossibleMoves(std::vector<int> directions,
                                                  bool allowDirectEditingOfTheBoardDuringValidation);
};
