#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/content/Content.h"
#include "meta/progress/Prerequisite.h"

/// What the player must have reached before an item is offered.
class RewardableItemSettingsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "RewardableItemSettingsProfile";
  static constexpr const char* ContentVariableKey = "Item.Definitions";

  /// By the item's id.
  OrderedMap<std::string, std::vector<std::shared_ptr<const Prerequisite>>> Prerequisites;

  RewardableItemSettingsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override {
    LiveOpsVariableProfile::Describe(fields);
    fields("Prerequisites", Prerequisites);
  }
};

/// Knows from which level on the player may have an item. Owned by the application context.
class RewardableItemSettings {
 public:
  /// Null for an item that is there from the start.
  std::shared_ptr<const LevelUnlockedPrereq> GetLevelUnlockPrereq(const std::string& itemId) const;
  /// The number of that level as the player reads it; 0 when there is none.
  int GetLevelUnlockForBooster(const std::string& boosterId) const;
  bool IsLocked(const std::string& itemId) const {
    const auto level = GetLevelUnlockPrereq(itemId);
    return level && !level->Evaluate();
  }

 private:
  Content<RewardableItemSettingsProfile> _settings;
};
