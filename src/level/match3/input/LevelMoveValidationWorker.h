#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "level/engine/profiles/ElementSet.h"
#include "level/engine/session/LevelWorker.h"

class BoardLayout;
class Cell;
class Tile;

/// An element to place on the new board, such as a powerup from a booster. Replaces any element on the same
/// layer.
struct ReplacementSet {
  struct ReplacementResults {
    /// Null if no cell is suitable.
    Cell* ChosenCell = nullptr;
    bool RemoveEverythingAbove = false;
  };
  /// chosen: cells already used by other replacements.
  std::function<ReplacementResults(const BoardLayout& board, const std::vector<Cell*>& chosen)>
      FindReplacement;
  ElementOption ReplacementItem;
};

/// Provides boards without matches and with at least one valid move: rebuilds the initial board, and later
/// shuffles the pieces. Gives up after many attempts. Subclasses define both conditions.
class LevelMoveValidationWorker : public LevelWorker {
 public:
  KIND(LevelMoveValidationWorker, LevelWorker)
  LevelMoveValidationWorker();

  virtual bool AssertNoMatches() = 0;
  /// Returns the cells of a valid move, or an empty list.
  virtual std::vector<Cell*> AssertOneValidMove() = 0;
  /// Breaks up the remaining matches. Returns false if that failed.
  virtual bool RemoveMatchesOnInvalidBoard() = 0;
  virtual bool IsCurrentBoardValid();
  /// Returns false when it gives up. The last board is kept.
  virtual bool RebuildBoardUntilValid();
  /// Returns the cells of a valid move, or an empty list when it gives up.
  virtual std::vector<Cell*> ShuffleUntilOneValidMoveFound();
  virtual void ShuffleTileElements();
  virtual std::vector<Cell*> FindAllShuffleAllowedTilesInCells(const std::vector<Cell*>& allCells) const;
  virtual std::vector<Cell*> FindAllTouchableTilesInCells(const std::vector<Cell*>& allCells) const;

  /// Builds the initial board.
  void CreateValidBoard();
  void CorrectInvalidBoardForPlay();
  void AddReplacementSet(ReplacementSet set) { ReplacementSets.push_back(std::move(set)); }
  void ReplaceItemsBySets();
  static std::vector<std::shared_ptr<Tile>> GetTilesFromCells(const std::vector<Cell*>& cells);

  /// Fills the cells in random order. Otherwise elements with drop limits would gather in the cells that are
  /// filled first.
  bool ShouldShuffleOrderOfGenerationOnBuild = true;
  /// Applied to every new board, in this order.
  std::vector<ReplacementSet> ReplacementSets;

 private:
  int _rebuidLevelCount = 0;
};
