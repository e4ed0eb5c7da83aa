/*
 * Tracks the events that run for the player, those that have ended and the messages that were
 * seen. Merging first unites the lists of ended events and then uses them to decide which events
 * still run. Events that run on both sides are merged one by one. Two final passes bring back
 * ended events whose progress would otherwise be lost.
 */
#include "meta/player/LiveOpsTrackingData.h"

#include <limits>

#include "framework/values/ListUtils.h"
#include "meta/player/PlayerDataExtensions.h"

LiveOpsEventData::LiveOpsEventData() : CopiedByValue(CLASS_ID) {}

namespace {
constexpr int NoLimit = std::numeric_limits<int>::max();
}

// Makes room before adding, so the list never exceeds the limit: with 100 keys, the oldest is
// dropped for the new one.
void LiveOpsTrackingData::AddMessage(const std::string& key) {
  while (SeenKeys.size() >= SeenLimit) SeenKeys.erase(SeenKeys.begin());
  SeenKeys.push_back(key);
}

// Keys "a" and "b", added in this order, give "b,a,".
std::string LiveOpsTrackingData::PrintMessages() const {
  std::string text;
  for (auto key = SeenKeys.rbegin(); key != SeenKeys.rend(); ++key) text += *key + ",";
  return text;
}

void LiveOpsTrackingData::Merge(const LiveOpsTrackingData& local, const LiveOpsTrackingData& cache,
                                const LiveOpsTrackingData& remote) {
  const auto merge = [&](std::vector<std::string> LiveOpsTrackingData::*list, int limit) {
    ListUtils::Texts merged;
    ListUtils::MergeUniqueLists(merged, local.*list, cache.*list, remote.*list, limit);
    this->*list = std::move(merged);
  };
  // Copied first, because this object may be one of the three arguments.
  const auto localEvents = local.ActiveEvents;
  const auto cachedEvents = cache.ActiveEvents;
  const auto remoteEvents = remote.ActiveEvents;
  const std::vector<std::string> remoteEnds = remote.InvalidatedUniqueIds;
  // Takes the records of both sides without the cache. If a payment has the same number on both,
  // the remote record stays.
  PaymentRecords payments = remote.Payments;
  payments.Merge(local.Payments);
  merge(&LiveOpsTrackingData::SeenKeys, SeenLimit);
  merge(&LiveOpsTrackingData::InvalidatedEventIds, NoLimit);
  merge(&LiveOpsTrackingData::InvalidatedUniqueIds, NoLimit);

  ListUtils::Texts eventIds;
  ListUtils::MergeUniqueLists(eventIds, localEvents.Keys(), cachedEvents.Keys(), remoteEvents.Keys(),
                              NoLimit);
  Payments = std::move(payments);
  ActiveEvents.Clear();
  // Uses the lists of this object, which must be merged by now, so that an end on any side counts.
  // An event id ends all runs of the event, a unique id only one.
  const auto isOver = [&](const std::string& eventId, const LiveOpsEventData& event) {
    return ListUtils::Contains(InvalidatedEventIds, eventId) ||
           ListUtils::Contains(InvalidatedUniqueIds, event.UniqueId);
  };
  for (const std::string& eventId : eventIds) {
    const auto runIn = [&](const auto& events) {
      auto event = events.Get(eventId);
      return event && isOver(eventId, *event) ? nullptr : event;
    };
    const auto localEvent = runIn(localEvents);
    const auto cachedEvent = runIn(cachedEvents);
    const auto remoteEvent = runIn(remoteEvents);
    // An event that only the cache still has is gone on both sides and is dropped.
    if (!localEvent && !remoteEvent) continue;
    // Events with the same id but different classes can't be merged and are dropped.
    if (localEvent && remoteEvent && localEvent->ClassId != remoteEvent->ClassId) continue;
    // The remote event is the basis, so fields that its `Merge` doesn't set keep their remote
    // values. For example, a remote `OverrideEndTime` of 300 stays if local and cache are both 0,
    // but a local 500 replaces it.
    const auto merged = (remoteEvent ? remoteEvent : localEvent)->Copy();
    if (localEvent && remoteEvent) {
      // Without a cached event, local values count as changed if they differ from the defaults.
      const LiveOpsEventData none;
      const LiveOpsEventData& cached = cachedEvent ? *cachedEvent : none;
      merged->Merge(*localEvent, cached, *remoteEvent);
    }
    ActiveEvents.Set(eventId, merged);
  }
  // Brings back local events that are over, unless the remote side already has another run of the
  // event. Events dropped because of their classes aren't over and stay dropped.
  for (const auto& [eventId, event] : localEvents) {
    if (event && !ActiveEvents.Contains(eventId) && isOver(eventId, *event))
      ActiveEvents.Set(eventId, event->Copy());
  }
  for (const auto& [eventId, event] : remoteEvents) {
    if (!event || ActiveEvents.Contains(eventId)) continue;
    // Needs the copy of the remote list, since the list of this object already contains the ends
    // of all sides. If the remote event equals the cached one, it had no progress since then, and
    // the end stands.
    const bool hasEndedOnlyHere = ListUtils::Contains(InvalidatedUniqueIds, event->UniqueId) &&
                                  !ListUtils::Contains(remoteEnds, event->UniqueId);
    if (hasEndedOnlyHere && !event->IsEqual(cachedEvents.Get(eventId).get()))
      ActiveEvents.Set(eventId, event->Copy());
  }
}

bool LiveOpsTrackingData::HasSameValues(const LiveOpsTrackingData& other) const {
  return InvalidatedEventIds == other.InvalidatedEventIds && SeenKeys == other.SeenKeys &&
         PlayerDataExtensions::RecordsAreEqual(ActiveEvents, other.ActiveEvents);
}

void LiveOpsEventData::Describe(Fields& fields) {
  ExtendableDto::Describe(fields);
  fields("UniqueId", UniqueId);
  fields("Key", Key);
  fields("PersonalStartTime", PersonalStartTime);
  fields("OverrideEndTime", OverrideEndTime);
  fields("HasTakenReward", HasTakenReward);
  fields("IsOnlyRun", IsOnlyRun);
}

void LiveOpsTrackingData::Describe(Fields& fields) {
  PlayerDataExtensions::DescribeRecords(fields, "ActiveEvents", ActiveEvents);
  fields("InvalidatedUniqueIds", InvalidatedUniqueIds);
  fields("InvalidatedEventIds", InvalidatedEventIds);
  fields("SeenKeys", SeenKeys);
  fields("Payments", Payments);
}
