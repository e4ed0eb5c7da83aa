#pragma once

#include <vector>

#include "engine/graphics/DrawList.h"

/// Chooses the frame rate: the full rate during input and fast movement, otherwise a lower one at which
/// objects move by at most a pixel per frame.
class FramePace {
 public:
  static constexpr double Fastest = 1.0 / 60, Slowest = 4 * Fastest;

  /// Returns for how many refreshes a screen with this rate, in Hz, shows a frame at the full rate. Frames
  /// are uneven unless all last the same number of refreshes.
  static int RefreshesPerFrame(int screenRate);
  /// Returns how many frames of this length, in seconds, make up an interval that `Choose` has returned.
  static int CountFrames(double interval, double frameTime);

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
