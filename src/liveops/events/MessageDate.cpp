/*
 * Turns a written date into Unix milliseconds in two steps: the fixed-length date and time, then
 * the optional zone. Both parts must match in full, otherwise there is no result.
 */
#include "liveops/events/MessageDate.h"

#include <chrono>
#include <cstdio>

namespace {

/// Returns nothing if the text is neither UTC nor an offset.
std::optional<std::chrono::minutes> ReadZone(const std::string& zone) {
  int hours = 0, minutes = 0, length = 0;
  char sign = '+';
  if (zone.empty() || zone == "Z") return std::chrono::minutes(0);
  const int found = std::sscanf(zone.c_str(), "%c%2d:%2d%n", &sign, &hours, &minutes, &length);
  // The length check rejects "+2:00", which has only five characters, and the size check rejects
  // text after the offset.
  if (found != 3 || length != 6 || zone.size() != 6 || (sign != '+' && sign != '-')) return std::nullopt;
  const std::chrono::minutes offset(hours * 60 + minutes);
  return sign == '-' ? -offset : offset;
}

}  // namespace

std::optional<int64_t> ReadMessageDate(const std::string& text) {
  using namespace std::chrono;
  int month = 0, day = 0, year = 0, hour = 0, minute = 0, length = 0;
  const int found =
      std::sscanf(text.c_str(), "%2d-%2d-%4d %2d:%2d%n", &month, &day, &year, &hour, &minute, &length);
  constexpr int dateLength = 16;
  // "%2d" also accepts a single digit, so only the length of 16 proves that all digits are there.
  if (found != 5 || length != dateLength) return std::nullopt;
  const size_t zone = text.find_first_not_of(' ', dateLength);
  const auto offset = ReadZone(zone == text.npos ? "" : text.substr(zone));
  const year_month_day date = std::chrono::year(year) / std::chrono::month(month) / std::chrono::day(day);
  // ok() rejects days that don't exist, such as 02-30.
  if (!offset || !date.ok() || hour < 0 || hour > 23 || minute < 0 || minute > 59) return std::nullopt;
  // Local time minus offset gives UTC: 18:00 with +02:00 becomes 16:00.
  const auto time = sys_days(date) + hours(hour) + minutes(minute) - *offset;
  return duration_cast<milliseconds>(time.time_since_epoch()).count();
}
