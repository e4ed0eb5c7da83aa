#pragma once

#include "framework/core/OrderedMap.h"
#include "level/engine/session/UpdatePackage.h"

/// How far a mission came in one level.
struct MissionLevelProgressSnapshot {
  std::string MissionUniqueId;
  std::string ProviderCategoryKey;
  int32_t ObjectiveTrackedProgress = 0;

  void Describe(Fields& fields) {
    fields("MissionUniqueId", MissionUniqueId);
    fields("ProviderCategoryKey", ProviderCategoryKey);
    fields("ObjectiveTrackedProgress", ObjectiveTrackedProgress);
  }
};

/// What missions have gained in the level so far; goes with the news that the moves are used up.
class MissionsLevelProgressSummary : public BaseUpdatePackage::Extension {
 public:
  KIND(MissionsLevelProgressSummary, BaseUpdatePackage::Extension)
  /// By the key of who offers the missions.
  OrderedMap<std::string, std::vector<MissionLevelProgressSnapshot>> MissionSnapshotsByProvider;

  void Describe(Fields& fields) override { fields("MissionSnapshotsByProvider", MissionSnapshotsByProvider); }
};
