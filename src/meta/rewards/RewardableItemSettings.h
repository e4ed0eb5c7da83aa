#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/content/Content.h"
#include "meta/progress/Prerequisite.h"

/// Conditions under which items are available to the player.
class RewardableItemSettingsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "RewardableItemSettingsProfile";
  static constexpr const char* ContentVariableKey = "Item.Definitions";

  /// By item id.
  OrderedMap<std::string, std::vector<std::shared_ptr<const Prerequisite>>> Prerequisites;

  RewardableItemSettingsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override;
};

/// Provides the level from which an item is available. Owned by the application context.
class RewardableItemSettings {
 public:
  /// Returns null if no level unlocks the item.
  std::shared_ptr<const LevelUnlockedPrereq> GetLevelUnlockPrereq(const std::string& itemId) const;
  /// Returns the number of the level that unlocks the booster, as shown to the player, or 0.
  int GetLevelUnlockForBooster(const std::string& boosterId) const;
  bool IsLocked(const std::string& itemId) const {
    const auto level = GetLevelUnlockPrereq(itemId);
    return level && !level->Evaluate();
  }

 private:
  Content<RewardableItemSettingsProfile> _settings;
};
