#pragma once

#include "framework/values/TimeUtils.h"

/// The game's time: the device's clock, corrected by the server's time if known.
class Clock {
 public:
  /// Server time minus device time, in milliseconds.
  static inline std::atomic<int64_t> Offset = 0;

  static int64_t GetTime() { return TimeUtils::GetTimeNowInMilliseconds() + Offset; }
  /// Ignores 0, which means that the server didn't send a time.
  static void SetRealTime(int64_t realTime) {
    if (realTime != 0) Offset = realTime - TimeUtils::GetTimeNowInMilliseconds();
  }
};
