#pragma once

#include <cstdint>
#include <string>

#include "engine/core/Component.h"
#include "framework/values/TimeUtils.h"

/// Formats durations.
class KQTimeUtils : public TimeUtils {
 public:
  /// For example "1:05", "1h 30m" or "1d 1h".
  static std::string GetShortFormat(int64_t milliseconds);
  /// "01:02:03" or "2d 01:02:03". With `useHours`, days are only shown if there are any.
  static std::string GetLongFormat(bool useHours, int64_t milliseconds);
  static std::string AddZeroIfLessThanTwoDigits(int64_t number);
};

/// Shifts the game's clock for debugging. Further instances destroy themselves.
class ClockAdjuster : public Component {
 public:
  static constexpr const char* ClassName = "ClockAdjuster";
  int64_t DeviceOffsetMinutes = 0;
  int64_t ServerOffsetMilliseconds = 0;
  std::string CalculatedTime;

  void Describe(Fields& fields) override { fields("DeviceOffsetMinutes", DeviceOffsetMinutes); }

 protected:
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  static inline Handle<ClockAdjuster> _existing;
};
