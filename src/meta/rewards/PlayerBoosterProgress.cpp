/*
 * Answers questions about booster locks from the player's active saga map and the item settings.
 * Nothing is cached, so each call reflects the current progress.
 */
#include "meta/rewards/PlayerBoosterProgress.h"

#include "framework/core/Services.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "meta/rewards/RewardableItemSettings.h"

int PlayerBoosterProgress::GetLevelUnlockForBooster(const std::string& boosterId) const {
  return Services::Need<RewardableItemSettings>().GetLevelUnlockForBooster(boosterId);
}

std::string PlayerBoosterProgress::GetAnalyticsNumberForHighestAchievedNode() const {
  const auto progress = _player.UniverseProgressModule.GetActiveSagaMapProgressProfile();
  // Without an active map the number is empty, so callers must expect an empty string.
  return progress ? progress->GetAnalyticsNumberForHighestAchievedNode() : "";
}

// A place counts as known only with an active map, an unlocked level node on it and at least one
// analytics id. The map is checked first because the node is read from it.
bool PlayerBoosterProgress::KnowsPlace(const BoosterLevelPlace& place) const {
  const auto progress = _player.UniverseProgressModule.GetActiveSagaMapProgressProfile();
  return progress && progress->GetHighestUnlockedLevelNode() && !place.AnalyticsIds.empty();
}
