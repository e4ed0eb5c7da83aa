#pragma once

#include <functional>
#include <vector>

#include "level/engine/profiles/ElementSet.h"
#include "level/engine/session/LevelWorker.h"

class BoardLayout;
class Cell;

/// An item that takes the place of a piece on the freshly built board, such as a powerup that the player
/// brought.
struct ReplacementSet {
  struct ReplacementResults {
    /// None when no cell suits.
    Cell* ChosenCell = nullptr;
    bool RemoveEverythingAbove = false;
  };
  /// Is told the cells that other items have taken.
  std::function<ReplacementResults(const BoardLayout& board, const std::vector<Cell*>& chosen)>
      FindReplacement;
  ElementOption ReplacementItem;
};

/// Collects the items to place on the starting board. Building and checking that board doesn't exist yet.
class LevelMoveValidationWorker : public LevelWorker {
 public:
  KIND(LevelMoveValidationWorker, LevelWorker)
  void AddReplacementSet(ReplacementSet set) { ReplacementSets.push_back(std::move(set)); }

  std::vector<ReplacementSet> ReplacementSets;
};
