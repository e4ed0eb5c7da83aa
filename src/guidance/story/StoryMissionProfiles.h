#pragma once

#include "framework/content/LiveOpsVariableProfile.h"
#include "guidance/story/StoryMission.h"

/// All deliveries there are.
class StoryMissionDataProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "StoryMissionDataProfile";
  static constexpr const char* ContentVariableKey = "Deliveries.Data";

  OrderedMap<std::string, std::shared_ptr<const StoryMission>> StoryMissionsByUniqueID;
  /// Withdrawn, also from those who are at them.
  std::vector<std::string> DeprecatedIds;

  StoryMissionDataProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  /// Null for an unknown id.
  std::shared_ptr<const StoryMission> GetMissionStoryFromId(const std::string& id) const {
    return StoryMissionsByUniqueID.Get(id);
  }
  bool IsMissionStoryDeprecated(const std::string& id) const;
  void Describe(Fields& fields) override;
};

/// Those that are offered.
class StoryMissionListProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "StoryMissionListProfile";
  static constexpr const char* ContentVariableKey = "Deliveries.List";

  /// Every player's first.
  std::string FirstStoryMissionUniqueID;
  std::vector<std::string> ActiveStoryMissionUniqueIDs;

  StoryMissionListProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override;
};

/// More time, and its price.
class CoinCostAndTimeExtensionData : public Describable {
 public:
  int32_t CoinCost = 0;
  int64_t AmountOfTimeExtensionMilliseconds = 0;

  void Describe(Fields& fields) override;
};

class StoryTierSettings : public Describable {
 public:
  int32_t Tier = 0;
  CoinCostAndTimeExtensionData CostAndTimeData;
  /// For tasks that name none.
  std::vector<RewardGrant> DefaultRewards;

  void Describe(Fields& fields) override;
};

class StoryMissionSystemSettingsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "StoryMissionSystemSettingsProfile";
  static constexpr const char* ContentVariableKey = "Deliveries.Settings";

  bool SystemEnabled = true;
  /// Once they hold, the player has deliveries for good.
  PrerequisiteList SystemUnlockRequirements;
  bool ShouldShowNarratives = false;
  /// By the tier's number, which for the price is that of the task.
  OrderedMap<std::string, StoryTierSettings> SettingsByTier;

  StoryMissionSystemSettingsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  static CoinCostAndTimeExtensionData FallBackCoinCostData();
  /// That of tier 0 for a tier that isn't there; null without any.
  const StoryTierSettings* GetTier(int tier) const;
  bool SystemUnlockRequirementsAreMet() const { return Prerequisite::AllAreTrue(SystemUnlockRequirements); }
  void LoadDefaults() override;
  void Describe(Fields& fields) override;
};
