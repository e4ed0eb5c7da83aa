/*
 * Builds the map's badges by location, anew on each call. Unlimited boosters are added first, then
 * active events, then events named in the settings, and this order decides which badge comes first
 * at a shared place.
 */
#include "liveops/events/SagaMapBadgesManager.h"

#include "framework/values/ListUtils.h"
#include "liveops/events/EventExtensions.h"
#include "liveops/events/LiveOpsManager.h"
#include "meta/player/TimedRewardInventoryModule.h"

void SagaMapBadgesProfile::Describe(Fields& fields) {
  LiveOpsVariableProfile::Describe(fields);
  fields("NonTriggeredBadgesByLocation", NonTriggeredBadgesByLocation);
}

OrderedMap<std::string, std::vector<BadgeViewData>> SagaMapBadgesManager::GetBadgesForDisplay() const {
  OrderedMap<std::string, std::vector<BadgeViewData>> badges;
  const auto add = [&](BadgeViewData badge) { badges[badge.Location].push_back(std::move(badge)); };
  for (const TimedReward& booster : _boosters.GetActiveUnlimitedBoosters()) {
    add({BadgeLocation::BottomLeft, booster.TimeWhenRewardEnds, {}, std::nullopt, booster.RewardId});
  }
  std::vector<std::string> openKeys;
  for (const LiveOpsEventTracker& event : _events.GetActiveEvents()) {
    const auto badge = event.Profile->GetExtension<BadgeLiveOpsExtension>(event.Id);
    if (!badge) continue;
    // The prompt id comes from the badge, not from the event's own id. The silence test and the
    // comparison with the settings' keys both use this key.
    const LiveOpsEventIdentifier openKey(event.Id.EventId, badge->BadgeDisplayPromptId, event.Id.VariantId);
    if (LiveOpsManager::IsSilenced(LiveOpsEventTracker(openKey, event.Profile, event.Data))) continue;
    const int64_t end = badge->DisplayTimer ? event.Data->GetInvalidationTime(*event.Profile) : 0;
    openKeys.push_back(openKey.Key);
    // An invalidation time below zero, such as -1, becomes 0, which is also the value without a
    // timer.
    add({badge->Location, std::max<int64_t>(end, 0), badge->Image, openKey, ""});
  }
  for (const auto& [location, keys] : _settings->NonTriggeredBadgesByLocation) {
    for (const std::string& key : keys) {
      if (ListUtils::Contains(openKeys, key)) continue;
      const LiveOpsEventIdentifier openKey(key);
      const auto event = _events.GetLiveOpsEventForId(openKey);
      const auto badge = event ? event->GetExtension<BadgeLiveOpsExtension>(openKey) : nullptr;
      // There is no event record here to compute an end from, so DisplayTimer is ignored and the
      // end is 0.
      if (badge) add({badge->Location, 0, badge->Image, openKey, ""});
    }
  }
  return badges;
}
