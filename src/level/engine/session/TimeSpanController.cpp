/*
 * Measures named time spans by storing a start time with a duration and comparing both with the
 * current time on request.
 */
#include "level/engine/session/TimeSpanController.h"

#include "framework/values/TimeUtils.h"

void TimeSpanController::StartTimer(const std::string& identifier, int durationInSeconds) {
  _trackers.insert_or_assign(identifier,
                             TimeTracker{durationInSeconds, TimeUtils::GetTimeNowInMilliseconds()});
}

bool TimeSpanController::HasTimerStopped(const std::string& identifier) {
  const auto found = _trackers.find(identifier);
  if (found == _trackers.end()) return true;
  const TimeTracker& tracker = found->second;
  const int64_t secondsElapsed = (TimeUtils::GetTimeNowInMilliseconds() - tracker.TimeStart) / 1000;
  // Whole seconds count: a 3-second timer still runs at 2999 ms (3 - 2 = 1).
  return tracker.DurationInSeconds - secondsElapsed < 1;
}
