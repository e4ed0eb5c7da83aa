#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// An instant, in 100 nanoseconds since the start of the year 1, UTC.
struct DateTime {
  int64_t Ticks = 0;

  /// As "2030-01-31T12:00:00.0000000Z".
  std::string ToIso8601() const;
  /// With any offset; seconds and their fraction may be missing. Throws for anything else.
  static DateTime FromIso8601(std::string_view text);

  auto operator<=>(const DateTime&) const = default;
};
