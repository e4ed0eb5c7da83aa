/*
 * Splits millisecond durations into days, hours, minutes and seconds and joins them into short or
 * long text. The same split serves a debug component, which pushes its offset into the shared time
 * settings on each frame and shows the resulting clock reading.
 */
#include "context/KQTimeUtils.h"

#include <spdlog/fmt/fmt.h>

#include "engine/core/EngineObject.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/values/Clock.h"
#include "framework/values/NormalNumberFormatter.h"

namespace {

// Whole units of a duration; the rest below one second is dropped. 93,784,000 ms gives 1 day, 2
// hours, 3 minutes and 4 seconds.
struct TimeParts {
  int64_t Days, Hours, Minutes, Seconds;
  explicit TimeParts(int64_t milliseconds) {
    const int64_t seconds = milliseconds / 1000;
    Days = seconds / 86400;
    Hours = seconds / 3600 % 24;
    Minutes = seconds / 60 % 60;
    Seconds = seconds % 60;
  }
};

std::string Days(int64_t count) {
  return LocalizationManager::LocalizeOr(fmt::format("{}d", count), "DURATION_DAYS", {count});
}

std::string Hours(int64_t count) {
  return LocalizationManager::LocalizeOr(fmt::format("{}h", count), "DURATION_HOURS", {count});
}

std::string Minutes(int64_t count) {
  return LocalizationManager::LocalizeOr(fmt::format("{}m", count), "DURATION_MINUTES", {count});
}

}  // namespace

std::string KQTimeUtils::AddZeroIfLessThanTwoDigits(int64_t number) {
  const std::string text = NormalNumberFormatter::DisplayInt(number, "n0");
  return number > 9 ? text : "0" + text;
}

// Keeps at most the two largest units and leaves out a second unit that is zero. 3,700,000 ms
// gives hours and minutes (1 and 1) without the 40 seconds, and a day plus 30 minutes gives just
// the day.
std::string KQTimeUtils::GetShortFormat(int64_t milliseconds) {
  if (milliseconds < 1000) return "0:00";
  const TimeParts time(milliseconds);
  if (time.Days == 0 && time.Hours == 0) {
    return fmt::format("{}:{}", time.Minutes, AddZeroIfLessThanTwoDigits(time.Seconds));
  }
  if (time.Days > 0) {
    return time.Hours > 0 ? Days(time.Days) + " " + Hours(time.Hours) : Days(time.Days);
  }
  return time.Minutes > 0 ? Hours(time.Hours) + " " + Minutes(time.Minutes) : Hours(time.Hours);
}

std::string KQTimeUtils::GetLongFormat(bool useHours, int64_t milliseconds) {
  // Negative durations count as zero, so a countdown that has run out stays at 00:00:00.
  const TimeParts time(std::max<int64_t>(milliseconds, 0));
  // Without `useHours` the day count is there even when it is 0.
  const std::string prefix = !useHours || time.Days > 0 ? Days(time.Days) + " " : "";
  return fmt::format("{}{}:{}:{}", prefix, AddZeroIfLessThanTwoDigits(time.Hours),
                     AddZeroIfLessThanTwoDigits(time.Minutes), AddZeroIfLessThanTwoDigits(time.Seconds));
}

void ClockAdjuster::OnFirstFrame() {
  if (_existing && _existing != this) return Object().Destroy();
  _existing = this;
  // Only an object without a parent is kept; a child shares the fate of its parent.
  if (!Object().Parent()) Object().KeepAcrossScenes();
}

void ClockAdjuster::OnFrame() {
  if (_existing != this) return;
  // Written on each frame, so a changed DeviceOffsetMinutes takes effect while the game runs.
  TimeUtils::DevOffset = DeviceOffsetMinutes * TimeUtils::MILLISECONDS_IN_A_MIN;
  ServerOffsetMilliseconds = Clock::Offset;
  const TimeParts time(Clock::GetTime());
  CalculatedTime = fmt::format("{:02}:{:02}:{:02}", time.Hours, time.Minutes, time.Seconds);
}
