#pragma once

#include "framework/content/LiveOpsVariableProfile.h"
#include "guidance/missions/model/Mission.h"

/// All missions for `CategorizedMissionService`.
class MissionDataProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "MissionDataProfile";
  static constexpr const char* ContentVariableKey = "Missions.Data";

  OrderedMap<std::string, std::shared_ptr<const Mission>> MissionDataByUniqueID;
  /// Ids of removed missions. They aren't offered any more, and running ones are replaced.
  std::vector<std::string> DeprecatedIds;

  MissionDataProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  bool IsMissionDeprecated(const Mission* mission) const;
  void Describe(Fields& fields) override;
};

/// Weights of the missions in a category.
class WeightedMissions : public Describable {
 public:
  std::string InternalDescription;
  OrderedMap<std::string, float> WeightsByUniqueId;

  void Describe(Fields& fields) override;
};

class AvailableMissionsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "AvailableMissionsProfile";
  static constexpr const char* ContentVariableKey = "Missions.ActiveList";

  std::string InternalDescription = "Default Available Missions";
  OrderedMap<std::string, WeightedMissions> WeightedMissionsByType;

  AvailableMissionsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  /// Without a category, uses the first one that contains the mission.
  std::optional<float> WeightById(const std::string& id,
                                  const std::optional<std::string>& category = {}) const;
  void Describe(Fields& fields) override;
};

class MissionSystemSettingsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "MissionSystemSettingsProfile";
  static constexpr const char* ContentVariableKey = "Missions.Settings";

  std::string InternalDescription = "Default Profile";
  bool SystemEnabled = true;
  /// Without this setting, the missions are available immediately.
  std::shared_ptr<const Prerequisite> SystemUnlockPrereq = std::make_shared<NegateablePrerequisite>();
  int32_t MissionCooldownSeconds = 3600;
  OrderedMap<std::string, int32_t> SkipCostsByCategory;
  OrderedMap<std::string, std::string> RewardIDsByCategory;
  LocalizedText PanelMessageText;

  MissionSystemSettingsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override;
};
