#pragma once

#include "level/match3/input/SwapInputWorker.h"

/// Performs swaps, and sets the direction of gravity for the next cascade.
class SwapPushInputWorker : public SwapInputWorker {
 public:
  KIND(SwapPushInputWorker, SwapInputWorker)
  SwapPushInputWorker();
  void DoSwapMove(Cell& initial, Cell& swap) override;
  /// -1 keeps the current direction.
  void ApplyNewGravity(int direction);
};
