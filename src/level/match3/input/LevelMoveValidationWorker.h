#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "level/engine/profiles/ElementSet.h"
#include "level/engine/session/LevelWorker.h"

class BoardLayout;
class Cell;
class Tile;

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

/// Sees to it that every turn starts without a ready match and with at least one valid move: builds the
/// starting board until it is so, and later shuffles the pieces. What a move is, the subclasses say.
class LevelMoveValidationWorker : public LevelWorker {
 public:
  KIND(LevelMoveValidationWorker, LevelWorker)
  LevelMoveValidationWorker();

  virtual bool AssertNoMatches() = 0;
  /// The cells of one valid move; empty when there is none.
  virtual std::vector<Cell*> AssertOneValidMove() = 0;
  /// Takes the matches apart that a board still has; false when that is impossible.
  virtual bool RemoveMatchesOnInvalidBoard() = 0;
  virtual bool IsCurrentBoardValid();
  /// False when it gives up; the last board stays.
  virtual bool RebuildBoardUntilValid();
  /// The cells of a valid move; empty when it gives up.
  virtual std::vector<Cell*> ShuffleUntilOneValidMoveFound();
  virtual void ShuffleTileElements();
  virtual std::vector<Cell*> FindAllShuffleAllowedTilesInCells(const std::vector<Cell*>& allCells) const;
  virtual std::vector<Cell*> FindAllTouchableTilesInCells(const std::vector<Cell*>& allCells) const;

  /// Once a level.
  void CreateValidBoard();
  void CorrectInvalidBoardForPlay();
  void AddReplacementSet(ReplacementSet set) { ReplacementSets.push_back(std::move(set)); }
  void ReplaceItemsBySets();
  static std::vector<std::shared_ptr<Tile>> GetTilesFromCells(const std::vector<Cell*>& cells);

  /// Fill the cells in random order, so that no corner is favoured by the limits of generation.
  bool ShouldShuffleOrderOfGenerationOnBuild = true;
  /// Placed on every board that is built, in this order.
  std::vector<ReplacementSet> ReplacementSets;

 private:
  int _rebuidLevelCount = 0;
};
