#pragma once

#include <cstdint>

#include "framework/core/Signal.h"

/// Regularly reports the device's performance to analytics. Owned by the application context. Main thread
/// only.
class DeviceSampler {
 public:
  /// Playing time; time in the background doesn't count.
  static constexpr int64_t MillisecondsBetweenSamples = 10 * 60 * 1000;

  DeviceSampler();
  /// Sends one event for each available value, in megabytes, percent (battery) or frames per second.
  void Sample();

 private:
  void CountFrame();

  int64_t _lastFrame = 0, _played = 0, _frames = 0;
  /// Total bytes read, written and received at the time of the last sample.
  int64_t _diskBytes = 0, _networkBytes = 0;
  Subscription _onFrame;
};
