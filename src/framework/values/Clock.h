#pragma once

#include "framework/values/TimeUtils.h"

/// The game's time: the device's, corrected by the server's once one has told it.
class Clock {
 public:
  /// Server time minus device time.
  static inline std::atomic<int64_t> Offset = 0;

  static int64_t GetTime() { return TimeUtils::GetTimeNowInMilliseconds() + Offset; }
  /// 0 means that the server told no time.
  static void SetRealTime(int64_t realTime) {
    if (realTime != 0) Offset = realTime - TimeUtils::GetTimeNowInMilliseconds();
  }
};
