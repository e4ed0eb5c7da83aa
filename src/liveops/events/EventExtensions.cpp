/*
 * Computes when a timed event ends, and passes the members of three extensions to Fields by name.
 * IsActive asks GetInvalidationTime for the end, which takes the length from
 * GetDurationInMilliseconds where the timer runs from a personal start. An end of 0 means "no end"
 * along this path, so callers must not compare it with a time.
 */
#include "liveops/events/EventExtensions.h"

#include <algorithm>
#include <limits>

#include "framework/values/TimeUtils.h"

int64_t TimedLiveOpsExtension::GetDurationInMilliseconds() const {
  // Prevents overflows, also when the duration is added to a time.
  constexpr int64_t limit = std::numeric_limits<int64_t>::max() / 2;
  // Negative lengths are kept and clamped as well, so the sum with a time can't underflow either.
  if (DurationMilliseconds != 0) return std::clamp(DurationMilliseconds, -limit, limit);
  constexpr int64_t minutes = limit / TimeUtils::MILLISECONDS_IN_A_MIN;
  // Clamps before multiplying, since the product itself could overflow. 90 minutes give 5,400,000.
  return std::clamp(DurationMinutes, -minutes, minutes) * TimeUtils::MILLISECONDS_IN_A_MIN;
}

int64_t TimedLiveOpsExtension::GetInvalidationTime(int64_t personalStartTime) const {
  switch (Type) {
    case TimerType::Triggered:
    case TimerType::InstallDate:
      return personalStartTime + GetDurationInMilliseconds();
    case TimerType::SpecificDate:
      return EndTime;
    case TimerType::Endless:
      break;
  }
  return 0;
}

bool TimedLiveOpsExtension::IsActive(int64_t personalStartTime) const {
  const int64_t end = GetInvalidationTime(personalStartTime);
  // The end itself still counts as active; the event is over one millisecond later.
  return end == 0 || end >= TimeUtils::GetTimeNowInMilliseconds();
}

void TimedLiveOpsExtension::Describe(Fields& fields) {
  LiveOpsExtension::Describe(fields);
  fields("IsPremiumTimer", IsPremiumTimer);
  fields("OnlyAllowPremiumTimerToBeSeenOnce", OnlyAllowPremiumTimerToBeSeenOnce);
  fields("ShouldUseLongDaysFormat", ShouldUseLongDaysFormat);
  fields("ShouldUseHoursFormat", ShouldUseHoursFormat);
  fields("Type", Type);
  fields("DurationMinutes", DurationMinutes);
  fields("DurationMilliseconds", DurationMilliseconds);
  fields("EndTime", EndTime);
  fields("OptionalBeforeTimerText", OptionalBeforeTimerText);
}

void BadgeLiveOpsExtension::Describe(Fields& fields) {
  LiveOpsExtension::Describe(fields);
  fields("Location", Location);
  fields("Image", Image);
  fields("DisplayTimer", DisplayTimer);
  fields("BadgeDisplayPromptId", BadgeDisplayPromptId);
}

void UnlimitedTimeframeLiveOpsExtension::Describe(Fields& fields) {
  LiveOpsExtension::Describe(fields);
  fields("Item", Item);
}
