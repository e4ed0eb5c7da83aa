#pragma once

#include <vector>

#include "engine/graphics/DrawList.h"

/// Chooses the frame rate: full speed during fast movement and input, less while the picture is still. Slow
/// movements look the same at a lower rate, since they advance by less than a pixel per frame.
class FramePace {
 public:
  static constexpr double Fastest = 1.0 / 60, Slowest = 4 * Fastest;

  /// Call it after each input of the player.
  void Touch(double now) { _fullRateUntil = now + 1; }
  /// Returns the seconds between the start of this frame and the next one.
  double Choose(const DrawList& list, double now);

 private:
  float FindSpeed(const DrawList& list, double passed) const;

  std::vector<DrawList::PixelVertex> _last;
  double _lastTime = 0;
  double _fullRateUntil = 0;
};
