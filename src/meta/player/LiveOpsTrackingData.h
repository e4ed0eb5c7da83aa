#pragma once

#include "framework/content/LiveOpsEventIdentifier.h"
#include "framework/profiles/Dto.h"
#include "meta/player/GoodsRecords.h"
#include "meta/player/PlayerDataExtensions.h"

class LiveOpsEventProfile;
class TimedLiveOpsExtension;

/// The player's state in a running event.
class LiveOpsEventData : public CopiedByValue<LiveOpsEventData, ExtendableDto<LiveOpsEventData>> {
 public:
  static constexpr const char* CLASS_ID = "LiveOpsEventData";

  /// Unique for each run of the event.
  std::string UniqueId;
  /// Variant and event id, joined by "_".
  std::string Key;
  int64_t PersonalStartTime = 0;
  /// 0: none.
  int64_t OverrideEndTime = 0;
  /// The player has collected the event's one-time reward.
  bool HasTakenReward = false;
  /// The event can't start again after this run. Copied from its file, which may be gone when the run ends.
  bool IsOnlyRun = false;

  LiveOpsEventData();

  LiveOpsEventIdentifier GetIdentifier() const { return LiveOpsEventIdentifier(Key); }
  // Implemented in `liveops/events`.
  // Returns the event's timer for this variant, or null.
  std::shared_ptr<TimedLiveOpsExtension> GetTimer(const LiveOpsEventProfile& profile) const;
  /// Returns 0 if the event has no end.
  int64_t GetInvalidationTime(const LiveOpsEventProfile& profile) const;
  /// Returns whether the event is still running. False for events without a timer.
  bool IsActive(const LiveOpsEventProfile& profile) const;
  /// Returns whether the event is hidden because the player has received all its rewards.
  virtual bool IsSilenced(const LiveOpsEventProfile& profile) const { return false; }
  /// Grants all rewards that the player has earned but not collected, and announces them at the next suitable
  /// moment. Doesn't need the event's file. Called when the event ends.
  virtual void GrantEarnedRewards() {}

  void Merge(const LiveOpsEventData& local, const LiveOpsEventData& cache,
             const LiveOpsEventData& remote) override {
    HasTakenReward = local.HasTakenReward || remote.HasTakenReward;
    if (local.OverrideEndTime != cache.OverrideEndTime) OverrideEndTime = local.OverrideEndTime;
  }
  void Describe(Fields& fields) override;

 protected:
  using CopiedByValue::CopiedByValue;
};

/// The player's history with events: running and ended events, and seen messages.
class LiveOpsTrackingData : public PlayerRecord<LiveOpsTrackingData> {
 public:
  static constexpr int SeenLimit = 100;

  OrderedMap<std::string, std::shared_ptr<LiveOpsEventData>> ActiveEvents;
  std::vector<std::string> InvalidatedUniqueIds;
  std::vector<std::string> InvalidatedEventIds;
  /// Oldest first, at most `SeenLimit`.
  std::vector<std::string> SeenKeys;
  /// Records of the one-time rewards of events, of tutorials and for connecting.
  PaymentRecords Payments;

  /// Marks the message with this key as seen.
  void AddMessage(const std::string& key);
  /// Returns null if the event isn't running or has no record.
  std::shared_ptr<LiveOpsEventData> GetActiveEventForIdentifier(const LiveOpsEventIdentifier& id) const {
    return ActiveEvents.Get(id.EventId);
  }
  /// Seen keys, newest first, each followed by ",".
  std::string PrintMessages() const;

  /// Events that have ended on another device keep running here until this device ends them, so that local
  /// progress is rewarded. Events that have ended here run once more if another device has made progress in
  /// them since the last sync.
  void Merge(const LiveOpsTrackingData& local, const LiveOpsTrackingData& cache,
             const LiveOpsTrackingData& remote) override;
  bool HasSameValues(const LiveOpsTrackingData& other) const;
  void Describe(Fields& fields) override;
};
