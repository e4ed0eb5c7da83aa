#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/extensions/AiResponder.h"

class Cell;

/// Plays a swap as the player would, by touches.
class SwapAiMove : public AiMove {
 public:
  void DoMove(ILevelSessionAccessor& accessor) override;

  /// The cells to touch: where the finger is put down, then the neighbour.
  std::vector<Cell*> Cells;
};

/// Finds one random valid swap.
class SwapToddlerAiScorer : public IAiMoveScorer {
 public:
  Moves ComputeAllPossibleMoves(ILevelSessionAccessor& accessor) override;
};

/// The computer player of levels with swaps.
class SwapAiResponder : public AiResponder {
 public:
  KIND(SwapAiResponder, AiResponder)
  std::vector<std::string> GetAllAiOptions() const override { return {AiLevelToddler}; }
  std::shared_ptr<IAiMoveScorer> GetMoveScorer(const std::string& level) override;
};
