#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// A point in time, in units of 100 nanoseconds since the start of year 1, UTC.
struct DateTime {
  int64_t Ticks = 0;

  /// For example "2030-01-31T12:00:00.0000000Z".
  std::string ToIso8601() const;
  /// Seconds, fractions and the UTC offset are optional; without an offset, the time is in UTC. Throws for
  /// other formats.
  static DateTime FromIso8601(std::string_view text);

  auto operator<=>(const DateTime&) const = default;
};
