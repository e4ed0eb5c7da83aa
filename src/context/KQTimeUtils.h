#pragma once

#include <cstdint>
#include <string>

#include "engine/core/Component.h"
#include "framework/values/TimeUtils.h"

/// Writes durations for the player's countdowns.
class KQTimeUtils : public TimeUtils {
 public:
  /// "1:05", "1h 30m", "1d 1h".
  static std::string GetShortFormat(int64_t milliseconds);
  /// "01:02:03" or "2d 01:02:03"; with `useHours` the days only show when there are any.
  static std::string GetLongFormat(bool useHours, int64_t milliseconds);
  static std::string AddZeroIfLessThanTwoDigits(int64_t number);
};

/// Moves the game's clock, for developers. One lives at a time.
class ClockAdjuster : public Component {
 public:
  static constexpr const char* ClassName = "ClockAdjuster";
  int64_t DeviceOffsetMinutes = 0;
  // For display.
  int64_t ServerOffsetMilliseconds = 0;
  std::string CalculatedTime;

  void Describe(Fields& fields) override { fields("DeviceOffsetMinutes", DeviceOffsetMinutes); }

 protected:
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  static inline Handle<ClockAdjuster> _existing;
};
