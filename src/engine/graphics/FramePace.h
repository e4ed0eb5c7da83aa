#pragma once

#include <vector>

#include "engine/graphics/DrawList.h"

/// Chooses how soon the next frame has to follow: at once while something moves fast or the player touches
/// the game, later while the screen rests. Slow movement looks the same at a lower rate, since it goes on by
/// less than a pixel.
class FramePace {
 public:
  static constexpr double Fastest = 1.0 / 60, Slowest = 4 * Fastest;

  /// The player did something.
  void Touch(double now) { _hurriesUntil = now + 1; }
  /// Seconds from the start of this frame to that of the next one.
  double Choose(const DrawList& list, double now);

 private:
  float FindSpeed(const DrawList& list, double passed) const;

  std::vector<DrawList::PixelVertex> _last;
  double _lastTime = 0;
  double _hurriesUntil = 0;
};
