/*
 * Searches an item's configured prerequisites for the level that unlocks it, and turns that
 * level's id into the number shown to the player.
 */
#include "meta/rewards/RewardableItemSettings.h"

#include "framework/core/Log.h"
#include "meta/catalogue/UniverseAccessor.h"

std::shared_ptr<const LevelUnlockedPrereq> RewardableItemSettings::GetLevelUnlockPrereq(
    const std::string& itemId) const {
  if (const auto* conditions = _settings->Prerequisites.Find(itemId)) {
    for (const auto& condition : *conditions) {
      if (auto level = std::dynamic_pointer_cast<const LevelUnlockedPrereq>(condition)) return level;
    }
  }
  return nullptr;
}

// The result 0 covers three cases: no level condition, a node that the catalogue doesn't have, and
// a level id that LevelLocation rejects with an exception. Only the last is logged.
int RewardableItemSettings::GetLevelUnlockForBooster(const std::string& boosterId) const {
  const auto level = GetLevelUnlockPrereq(boosterId);
  if (!level) return 0;
  try {
    const LevelLocation location(level->LevelId);
    const auto node = UniverseAccessor::GetCatalogue().GetNodeByIndex(location.NodeLocation);
    return node ? node->DisplayNumber : 0;
  } catch (const std::invalid_argument& error) {
    Logger("RewardableItemSettings").Error("the level that unlocks {}: {}", boosterId, error.what());
    return 0;
  }
}

void RewardableItemSettingsProfile::Describe(Fields& fields) {
  LiveOpsVariableProfile::Describe(fields);
  fields("Prerequisites", Prerequisites);
}
