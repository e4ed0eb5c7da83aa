#pragma once

#include "level/view/vfx/VFXBasicAnimation.h"

class IBoardViewAccessor;

/// A puff that follows what is pushed over the board.
class VFXWind : public VFXBasicAnimation {
 public:
  static constexpr const char* ClassName = "VFXWind";
  /// In seconds.
  static constexpr double RestrictionBetweenConsecutiveWinds = 1;
  /// In levels where pieces are pushed, unless there was one just now. Both are places in the world.
  static void AttemptWind(IBoardViewAccessor& board, Vec3 from, Vec3 to);

  void Clean() override;
  void Setup(const VFXInputPtr& input) override;
};
