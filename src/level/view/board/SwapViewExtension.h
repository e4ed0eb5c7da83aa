#pragma once

#include "level/view/board/BoardView.h"

class HintViewExtension;
class KQCellElementView;
class SwapUpdatePackage;

/// Shows the player's swap: the pieces change places or, if the swap is invalid, one bounces off the other.
class SwapViewExtension : public BoardViewExtension {
 public:
  /// Disables the animation of invalid swaps while a tutorial waits for a certain move.
  static inline bool DisableSwapFailAnimations = false;

  SwapViewExtension();

  HintViewExtension* HintExtension = nullptr;

 private:
  void DoSwapCells(const SwapUpdatePackage& package);
  static constexpr float _swapFailAnimationDuration = 0.1f;
};
