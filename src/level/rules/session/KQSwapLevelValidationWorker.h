#pragma once

#include <memory>
#include <string>

#include "level/match3/input/SwapLevelValidationWorker.h"

class KQPlacementRulesBoardElement;

/// Leaves the pieces alone that the level's designer wants in their places.
class KQSwapLevelValidationWorker : public SwapLevelValidationWorker {
 public:
  KIND(KQSwapLevelValidationWorker, SwapLevelValidationWorker)
  static const std::string& NoShuffleBoardElementLink();
  /// None when the level has no such rules.
  static std::shared_ptr<KQPlacementRulesBoardElement> GetRules(const BoardLayout& board);
  std::vector<Cell*> FindAllShuffleAllowedTilesInCells(const std::vector<Cell*>& allCells) const override;
};
