#pragma once

#include "framework/profiles/Dto.h"
#include "meta/player/PlayerDataExtensions.h"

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

  LiveOpsEventData() : CopiedByValue(CLASS_ID) {}
  /// Nothing but the end that a message set can change on the device.
  void Merge(const LiveOpsEventData& local, const LiveOpsEventData& cache,
             const LiveOpsEventData& remote) override {
    if (local.OverrideEndTime != cache.OverrideEndTime) OverrideEndTime = local.OverrideEndTime;
  }
  void Describe(Fields& fields) override {
    ExtendableDto::Describe(fields);
    fields("UniqueId", UniqueId);
    fields("Key", Key);
    fields("PersonalStartTime", PersonalStartTime);
    fields("OverrideEndTime", OverrideEndTime);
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

  void Merge(const LiveOpsTrackingData& local, const LiveOpsTrackingData& cache,
             const LiveOpsTrackingData& remote) override;
  bool HasSameValues(const LiveOpsTrackingData& other) const;
  void Describe(Fields& fields) override {
    PlayerDataExtensions::DescribeRecords(fields, "ActiveEvents", ActiveEvents);
    fields("InvalidatedUniqueIds", InvalidatedUniqueIds);
    fields("InvalidatedEventIds", InvalidatedEventIds);
    fields("SeenKeys", SeenKeys);
  }
};
