#pragma once

#include <cstdint>

#include "framework/core/Signal.h"

/// Tells analytics now and then how the game gets on with the device. Owned by the application context. Main
/// thread.
class DeviceSampler {
 public:
  /// Of play: what the game spends in the background doesn't count.
  static constexpr int64_t MillisecondsBetweenSamples = 10 * 60 * 1000;

  DeviceSampler();
  /// One event for each measure that the device has, in megabytes but for the battery's percents and the
  /// frames of a second.
  void Sample();

 private:
  void CountFrame();

  int64_t _lastFrame = 0, _played = 0, _frames = 0;
  /// What had been read and written, and received, at the last sample. In bytes.
  int64_t _diskBytes = 0, _networkBytes = 0;
  Subscription _onFrame;
};
