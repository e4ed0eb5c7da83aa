/*
 * Works out when a player's run of an event ends, from the start and override in the record and
 * the timer in the event's file.
 */
#include "framework/values/TimeUtils.h"
#include "liveops/events/EventExtensions.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "meta/player/LiveOpsTrackingData.h"

// What the player's record of an event can only answer together with the event.

std::shared_ptr<TimedLiveOpsExtension> LiveOpsEventData::GetTimer(const LiveOpsEventProfile& profile) const {
  return profile.GetExtension<TimedLiveOpsExtension>(GetIdentifier());
}

int64_t LiveOpsEventData::GetInvalidationTime(const LiveOpsEventProfile& profile) const {
  const auto timer = GetTimer(profile);
  if (!timer) return 0;
  // An override moves the end of timers with a fixed date. For other types it is ignored.
  const bool isOverridden = OverrideEndTime > 0 && timer->Type == TimerType::SpecificDate;
  return isOverridden ? OverrideEndTime : timer->GetInvalidationTime(PersonalStartTime);
}

bool LiveOpsEventData::IsActive(const LiveOpsEventProfile& profile) const {
  // Must come before the check of the end, since a missing timer also gives 0, which would count
  // as endless. With an end of 5000, the event is active at 5000 and over at 5001.
  if (!GetTimer(profile)) return false;
  const int64_t end = GetInvalidationTime(profile);
  return end == 0 || end >= TimeUtils::GetTimeNowInMilliseconds();
}
