#pragma once

#include "framework/content/Content.h"
#include "framework/core/Services.h"
#include "liveops/events/BadgeViewData.h"

class LiveOpsManager;
class TimedRewardInventoryModule;

/// Badges of events that nothing has started yet.
class SagaMapBadgesProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "SagaMapBadgesProfile";
  static constexpr const char* ContentVariableKey = "Map.Badges";
  /// Message keys by place. The event itself says where its badge stands.
  OrderedMap<std::string, std::vector<std::string>> NonTriggeredBadgesByLocation;

  SagaMapBadgesProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override;
};

/// Knows what stands beside the map: boosters that are free for a while, and events. Main thread only.
class SagaMapBadgesManager {
 public:
  /// Both must outlive it.
  SagaMapBadgesManager(LiveOpsManager& events, TimedRewardInventoryModule& boosters)
      : _events(events), _boosters(boosters) {}
  /// Null while there is none.
  static SagaMapBadgesManager* Instance() { return Services::Get<SagaMapBadgesManager>(); }

  /// By place. There is room for the first one of each.
  OrderedMap<std::string, std::vector<BadgeViewData>> GetBadgesForDisplay() const;

 private:
  LiveOpsManager& _events;
  TimedRewardInventoryModule& _boosters;
  Content<SagaMapBadgesProfile> _settings{ContentChange::AtOnce};
};
