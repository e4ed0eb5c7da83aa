#pragma once

#include "framework/content/Content.h"
#include "framework/core/Services.h"
#include "liveops/events/BadgeViewData.h"

class LiveOpsManager;
class TimedRewardInventoryModule;

/// Events whose badges are shown on the map even if no message has started them.
class SagaMapBadgesProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "SagaMapBadgesProfile";
  static constexpr const char* ContentVariableKey = "Map.Badges";
  /// Message keys. Their grouping by place has no effect, since each event's badge defines its own place.
  OrderedMap<std::string, std::vector<std::string>> NonTriggeredBadgesByLocation;

  SagaMapBadgesProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override;
};

/// Provides the badges on the map: unlimited boosters and events. Main thread only.
class SagaMapBadgesManager {
 public:
  /// events and boosters must outlive this object.
  SagaMapBadgesManager(LiveOpsManager& events, TimedRewardInventoryModule& boosters)
      : _events(events), _boosters(boosters) {}
  /// Returns null if it doesn't exist.
  static SagaMapBadgesManager* Instance() { return Services::Get<SagaMapBadgesManager>(); }

  /// By place. Only the first badge of each place is visible.
  OrderedMap<std::string, std::vector<BadgeViewData>> GetBadgesForDisplay() const;

 private:
  LiveOpsManager& _events;
  TimedRewardInventoryModule& _boosters;
  Content<SagaMapBadgesProfile> _settings{ContentChange::AtOnce};
};
