#pragma once

#include <memory>
#include <string>

#include "level/match3/input/SwapLevelValidationWorker.h"

class KQPlacementRulesBoardElement;

/// Doesn't shuffle the positions that the level's designer has fixed.
class KQSwapLevelValidationWorker : public SwapLevelValidationWorker {
 public:
  KIND(KQSwapLevelValidationWorker, SwapLevelValidationWorker)
  static const std::string& NoShuffleBoardElementLink();
  /// Returns the rules with the fixed positions, or null if the level has none.
  static std::shared_ptr<KQPlacementRulesBoardElement> GetRules(const BoardLayout& board);
  std::vector<Cell*> FindAllShuffleAllowedTilesInCells(const std::vector<Cell*>& allCells) const override;
};
