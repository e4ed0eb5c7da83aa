/*
 * Reads the current time through a replaceable source plus a shift, and converts between dates and
 * Unix time. The conversions don't touch the clock.
 */
#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>

/// The device's time in Unix milliseconds, and conversions.
class TimeUtils {
 public:
  using Date = std::chrono::sys_time<std::chrono::microseconds>;

  static constexpr int64_t MILLISECONDS_IN_A_MIN = 60000;
  static constexpr int64_t THIRTY_MINUTES_IN_MILLISECONDS = 1800000;
  static constexpr int64_t TWELVE_HOURSE_IN_MILLISECONDS = 43200000;
  static constexpr int64_t MILLISECONDS_IN_A_DAY = 86400000;
  static constexpr const char* DATE_TIME_FORMAT = "MM-dd-yyyy HH:mm K";
  static constexpr Date epoch{};

  /// Shifts the device's time, in milliseconds.
  static inline std::atomic<int64_t> DevOffset = 0;
  /// Source of the time. Replaced by tests and in headless mode.
  static inline std::atomic<int64_t (*)()> Source = +[]() -> int64_t {
    using namespace std::chrono;
    // The system clock follows the device's setting, so the time can jump, also backwards.
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
  };

  // Source and shift are two separate atomic reads, so another thread that changes both can be
  // seen halfway.
  static int64_t GetTimeNowInMilliseconds() { return Source.load()() + DevOffset; }
  // duration_cast cuts towards zero: 1,999 microseconds give 1 millisecond, and -1,999 give -1.
  static int64_t GetUnixTimeInMilliseconds(Date ts) {
    return std::chrono::duration_cast<std::chrono::milliseconds>(ts - epoch).count();
  }
  static int64_t GetUnixTimeInSeconds(Date ts) {
    return std::chrono::duration_cast<std::chrono::seconds>(ts - epoch).count();
  }
  // Expects milliseconds, so it reverses GetUnixTimeInMilliseconds, not GetUnixTimeInSeconds.
  static Date UnixTimeToDate(int64_t timeInMilliseconds) { return epoch + GetTimeSpan(timeInMilliseconds); }
  static std::chrono::milliseconds GetTimeSpan(int64_t milliseconds) {
    return std::chrono::milliseconds(milliseconds);
  }
};
