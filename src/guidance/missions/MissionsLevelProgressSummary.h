#pragma once

#include "framework/core/OrderedMap.h"
#include "level/engine/session/UpdatePackage.h"

/// Progress of a mission in one level.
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

/// Progress made in missions during the current level. Attached to the packages sent when no moves are left.
class MissionsLevelProgressSummary : public BaseUpdatePackage::Extension {
 public:
  KIND(MissionsLevelProgressSummary, BaseUpdatePackage::Extension)
  /// By the provider's key.
  OrderedMap<std::string, std::vector<MissionLevelProgressSnapshot>> MissionSnapshotsByProvider;

  void Describe(Fields& fields) override { fields("MissionSnapshotsByProvider", MissionSnapshotsByProvider); }
};
