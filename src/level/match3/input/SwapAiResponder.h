#pragma once

#include "level/engine/extensions/AiResponder.h"

class Cell;

/// A move made as a finger would make it: down on the first cell, then across the others.
class SwapAiMove : public AiMove {
 public:
  explicit SwapAiMove(std::vector<Cell*> cells) : Cells(std::move(cells)) {}
  void DoMove(ILevelSessionAccessor& accessor) override;

  std::vector<Cell*> Cells;
};

/// Knows one move, any valid one.
class SwapToddlerAiScorer : public IAiMoveScorer {
 public:
  Moves ComputeAllPossibleMoves(ILevelSessionAccessor& accessor) override;
};

/// The computer player of levels played by swapping.
class SwapAiResponder : public AiResponder {
 public:
  KIND(SwapAiResponder, AiResponder)
  std::vector<std::string> GetAllAiOptions() const override { return {AiLevelToddler}; }
  std::shared_ptr<IAiMoveScorer> GetMoveScorer(const std::string& level) override;
};
