#pragma once

#include "framework/content/LiveOpsEventIdentifier.h"
#include "framework/profiles/Dto.h"
#include "meta/player/PaidRewards.h"
#include "meta/player/PlayerDataExtensions.h"

class LiveOpsEventProfile;
class TimedLiveOpsExtension;

/// What the player has to do with one running event.
class LiveOpsEventData : public CopiedByValue<LiveOpsEventData, ExtendableDto<LiveOpsEventData>> {
 public:
  static constexpr const char* CLASS_ID = "LiveOpsEventData";

  /// Different for each run of the event.
  std::string UniqueId;
  /// Variant and event id, joined by "_".
  std::string Key;
  int64_t PersonalStartTime = 0;
  /// 0 for none.
  int64_t OverrideEndTime = 0;
  /// The player took the event's reward.
  bool HasTakenReward = false;

  LiveOpsEventData() : CopiedByValue(CLASS_ID) {}

  LiveOpsEventIdentifier GetIdentifier() const { return LiveOpsEventIdentifier(Key); }
  // Defined in `liveops/events`, which knows events.
  /// The event's timer for this record's variant; may be null.
  std::shared_ptr<TimedLiveOpsExtension> GetTimer(const LiveOpsEventProfile& profile) const;
  /// 0: it never ends.
  int64_t GetInvalidationTime(const LiveOpsEventProfile& profile) const;
  /// Its time hasn't run out. False for an event without a timer.
  bool IsActive(const LiveOpsEventProfile& profile) const;
  /// The player got all that there is: nothing is shown of it any more.
  virtual bool IsSilenced(const LiveOpsEventProfile& profile) const { return false; }

  void Merge(const LiveOpsEventData& local, const LiveOpsEventData& cache,
             const LiveOpsEventData& remote) override {
    HasTakenReward = local.HasTakenReward || remote.HasTakenReward;
    if (local.OverrideEndTime != cache.OverrideEndTime) OverrideEndTime = local.OverrideEndTime;
  }
  void Describe(Fields& fields) override {
    ExtendableDto::Describe(fields);
    fields("UniqueId", UniqueId);
    fields("Key", Key);
    fields("PersonalStartTime", PersonalStartTime);
    fields("OverrideEndTime", OverrideEndTime);
    fields("HasTakenReward", HasTakenReward);
  }

 protected:
  using CopiedByValue::CopiedByValue;
};

/// The player's history with events: which run, which are over for good, and which messages were seen.
class LiveOpsTrackingData : public PlayerRecord<LiveOpsTrackingData> {
 public:
  static constexpr int SeenLimit = 100;

  OrderedMap<std::string, std::shared_ptr<LiveOpsEventData>> ActiveEvents;
  std::vector<std::string> InvalidatedUniqueIds;
  std::vector<std::string> InvalidatedEventIds;
  /// Oldest first, at most `SeenLimit`.
  std::vector<std::string> SeenKeys;
  /// What events gave for something that was reached.
  PaidRewards::List Payments;

  /// The player saw the message with this key.
  void AddMessage(const std::string& key);
  /// Null while the event isn't running.
  std::shared_ptr<LiveOpsEventData> GetActiveEventForIdentifier(const LiveOpsEventIdentifier& id) const {
    return ActiveEvents.Get(id.EventId);
  }
  /// The seen keys, newest first, each followed by ",".
  std::string PrintMessages() const;

  /// What ended on the other device still runs on this one, which ends it by itself: it gives what was earned
  /// here.
  void Merge(const LiveOpsTrackingData& local, const LiveOpsTrackingData& cache,
             const LiveOpsTrackingData& remote) override;
  bool HasSameValues(const LiveOpsTrackingData& other) const;
  void Describe(Fields& fields) override {
    PlayerDataExtensions::DescribeRecords(fields, "ActiveEvents", ActiveEvents);
    fields("InvalidatedUniqueIds", InvalidatedUniqueIds);
    fields("InvalidatedEventIds", InvalidatedEventIds);
    fields("SeenKeys", SeenKeys);
    fields("Payments", Payments);
  }
};
