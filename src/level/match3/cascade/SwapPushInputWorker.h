#pragma once

#include "level/match3/input/SwapInputWorker.h"

/// Swaps as usual, and has the next cascade fall the way the player pushed.
class SwapPushInputWorker : public SwapInputWorker {
 public:
  KIND(SwapPushInputWorker, SwapInputWorker)
  SwapPushInputWorker();
  void DoSwapMove(Cell& initial, Cell& swap) override;
  /// -1 changes nothing.
  void ApplyNewGravity(int direction);
};
