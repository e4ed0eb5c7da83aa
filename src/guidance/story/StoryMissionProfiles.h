#pragma once

#include "framework/content/LiveOpsVariableProfile.h"
#include "guidance/story/StoryMission.h"

/// All deliveries.
class StoryMissionDataProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "StoryMissionDataProfile";
  static constexpr const char* ContentVariableKey = "Deliveries.Data";

  OrderedMap<std::string, std::shared_ptr<const StoryMission>> StoryMissionsByUniqueID;
  /// Ids of removed deliveries. They aren't offered any more, and a running one is replaced.
  std::vector<std::string> DeprecatedIds;

  StoryMissionDataProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  /// Returns null for an unknown id.
  std::shared_ptr<const StoryMission> GetMissionStoryFromId(const std::string& id) const {
    return StoryMissionsByUniqueID.Get(id);
  }
  bool IsMissionStoryDeprecated(const std::string& id) const;
  void Describe(Fields& fields) override;
};

/// The deliveries that are offered.
class StoryMissionListProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "StoryMissionListProfile";
  static constexpr const char* ContentVariableKey = "Deliveries.List";

  /// The first delivery of every player.
  std::string FirstStoryMissionUniqueID;
  std::vector<std::string> ActiveStoryMissionUniqueIDs;

  StoryMissionListProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override;
};

/// Additional time and its price.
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
  /// For tasks without rewards of their own.
  std::vector<RewardGrant> DefaultRewards;

  void Describe(Fields& fields) override;
};

class StoryMissionSystemSettingsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "StoryMissionSystemSettingsProfile";
  static constexpr const char* ContentVariableKey = "Deliveries.Settings";

  bool SystemEnabled = true;
  /// Deliveries stay available once these conditions have been met.
  PrerequisiteList SystemUnlockRequirements;
  bool ShouldShowNarratives = false;
  /// Settings by tier. Rewards use the tier from `MissionReward`, prices the index of the task.
  OrderedMap<std::string, StoryTierSettings> SettingsByTier;

  StoryMissionSystemSettingsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  static CoinCostAndTimeExtensionData FallBackCoinCostData();
  /// Returns tier 0 for an unknown tier, or null if tier 0 doesn't exist either.
  const StoryTierSettings* GetTier(int tier) const;
  bool SystemUnlockRequirementsAreMet() const { return Prerequisite::AllAreTrue(SystemUnlockRequirements); }
  void LoadDefaults() override;
  void Describe(Fields& fields) override;
};
