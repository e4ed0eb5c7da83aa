#pragma once

#include "level/engine/extensions/AiResponder.h"

class Cell;

/// A move in the form of touches: on the first cell and then across the others.
class SwapAiMove : public AiMove {
 public:
  explicit SwapAiMove(std::vector<Cell*> cells) : Cells(std::move(cells)) {}
  void DoMove(ILevelSessionAccessor& accessor) override;

  std::vector<Cell*> Cells;
};

/// Offers a single valid move.
class SwapToddlerAiScorer : public IAiMoveScorer {
 public:
  Moves ComputeAllPossibleMoves(ILevelSessionAccessor& accessor) override;
};

/// The computer player for levels with swaps.
class SwapAiResponder : public AiResponder {
 public:
  KIND(SwapAiResponder, AiResponder)
  std::vector<std::string> GetAllAiOptions() const override { return {AiLevelToddler}; }
  std::shared_ptr<IAiMoveScorer> GetMoveScorer(const std::string& level) override;
};
