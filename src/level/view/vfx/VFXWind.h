#pragma once

#include "level/view/vfx/VFXBasicAnimation.h"

class IBoardViewAccessor;

/// A gust of wind in the direction of a moving piece.
class VFXWind : public VFXBasicAnimation {
 public:
  static constexpr const char* ClassName = "VFXWind";
  /// In seconds.
  static constexpr double RestrictionBetweenConsecutiveWinds = 1;
  /// Plays the effect in levels where pieces are pushed, at most once per interval. Takes world positions.
  static void AttemptWind(IBoardViewAccessor& board, Vec3 from, Vec3 to);

  void Clean() override;
  void Setup(const VFXInputPtr& input) override;
};
