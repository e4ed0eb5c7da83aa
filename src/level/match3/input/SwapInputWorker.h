/*
 * Gives one place that decides whether two cells may exchange their pieces and that carries it
 * out. Three flags steer the checks: `allowDirectEditing` tries the swap on the real board instead
 * of a copy, `checkCanSwap` asks whether each piece may lie on the other's cell, and `earlyExit`
 * stops the search at the first match.
 */
#pragma once

#include <memory>
#include <vector>

#include "level/engine/board/Cell.h"
#include "level/engine/session/LevelWorker.h"
#include "level/engine/session/UpdatePackage.h"
#include "level/match3/input/SwapEvent.h"
#include "level/match3/matching/MatchCommunicator.h"

// Reports an attempted swap, including a failed one, by the positions of both cells.
class SwapUpdatePackage : public UpdatePackage {
 public:
  KIND(SwapUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  PositionProfile FirstCell;
  bool IsSuccessfulSwap = false;
  PositionProfile SecondCell;
};

/// Checks and performs swaps. Checking a swap leaves the board unchanged.
class SwapInputWorker : public LevelWorker {
 public:
  KIND(SwapInputWorker, LevelWorker)
  SwapInputWorker();
  virtual void DoSwapMove(Cell& initial, Cell& swap);

  bool IsAllowedToSwap(const Cell& initial, const Cell& swap, const ICellRelationships& relations) const;
  std::shared_ptr<SwapEvent> GetSwapEffectForSwap(Cell& initial, Cell& swap) const;
  bool HasSwapEffect(Cell& initial, Cell& swap) const {
    return GetSwapEffectForSwap(initial, swap) != nullptr;
  }
  // Without `allowDirectEditing`, the matches refer to cells of a copied board, so their pointers
  // differ from those of the real cells.
  std::vector<std::shared_ptr<MatchEvent>> GetMatchesForSwap(Cell& initial, Cell& swap,
                                                             bool allowDirectEditing, bool checkCanSwap,
                                                             bool earlyExit);
  bool IsSwapAMatch(Cell& initial, Cell& swap, bool allowDirectEditing, bool checkCanSwap, bool earlyExit);
  /// Returns the two cells, or an empty list.
  std::vector<Cell*> GetValidSwapMove(Cell& initial, Cell& swap, const ICellRelationships& relations,
                                      bool allowDirectEditing, bool earlyExit);
  bool IsAValidSwapMove(Cell& initial, Cell& swap, const ICellRelationships& relations,
                        bool allowDirectEditing, bool earlyExit) {
    return !GetValidSwapMove(initial, swap, relations, allowDirectEditing, earlyExit).empty();
  }
  // `relations` must belong to the same board as the cells, which may be a copy.
  bool SwapCells(Cell& initial, Cell& swap, const ICellRelationships& relations, bool checkCanSwap) const;
  void ReverseSwap(Cell& initial, Cell& swap) const;
  void MoveCells(Cell& initial, Cell& swap);
  void DoMove(const std::vector<Cell*>& cells);
  std::shared_ptr<SwapEvent> MakeResultingMatch(const std::vector<Cell*>& cells) const;
  std::shared_ptr<SwapUpdatePackage> MakeMovePackage(const std::vector<Cell*>& cells, bool success) const;
};
