#pragma once

#include "level/view/board/BoardView.h"

class HintViewExtension;
class KQCellElementView;
class SwapUpdatePackage;

/// Shows the player's swap: the two pieces change places, or bounce back if the swap is invalid.
class SwapViewExtension : public BoardViewExtension {
 public:
  /// Set while a tutorial allows only a single move.
  static inline bool DisableSwapFailAnimations = false;

  SwapViewExtension();

  HintViewExtension* HintExtension = nullptr;

 private:
  void DoSwapCells(const SwapUpdatePackage& package);
  static constexpr float _swapFailAnimationDuration = 0.1f;
};
