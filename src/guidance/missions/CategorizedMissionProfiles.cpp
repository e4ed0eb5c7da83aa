/*
 * Lists the fields of the mission profiles by name and answers two questions about their content:
 * whether a mission is deprecated, and which weight an id has. Profiles with a base profile
 * describe its fields before their own.
 */
#include "guidance/missions/CategorizedMissionProfiles.h"

#include "framework/values/ListUtils.h"

// The id decides, not the object, so it doesn't matter which copy of a mission is passed. Null
// counts as not deprecated.
bool MissionDataProfile::IsMissionDeprecated(const Mission* mission) const {
  return mission && ListUtils::Contains(DeprecatedIds, mission->UniqueID);
}

void MissionDataProfile::Describe(Fields& fields) {
  LiveOpsVariableProfile::Describe(fields);
  // The names are separate strings, so renaming a member doesn't change them.
  fields("MissionDataByUniqueID", MissionDataByUniqueID);
  fields("DeprecatedIds", DeprecatedIds);
}

void WeightedMissions::Describe(Fields& fields) {
  fields("InternalDescription", InternalDescription);
  fields("WeightsByUniqueId", WeightsByUniqueId);
}

std::optional<float> AvailableMissionsProfile::WeightById(const std::string& id,
                                                          const std::optional<std::string>& category) const {
  for (const auto& [name, missions] : WeightedMissionsByType) {
    // A weight of 0 is still found and returned, which differs from the empty result for an
    // unknown id.
    const float* weight = !category || *category == name ? missions.WeightsByUniqueId.Find(id) : nullptr;
    if (weight) return *weight;
  }
  return std::nullopt;
}

void AvailableMissionsProfile::Describe(Fields& fields) {
  LiveOpsVariableProfile::Describe(fields);
  fields("InternalDescription", InternalDescription);
  fields("WeightedMissionsByType", WeightedMissionsByType);
}

void MissionSystemSettingsProfile::Describe(Fields& fields) {
  LiveOpsVariableProfile::Describe(fields);
  fields("InternalDescription", InternalDescription);
  fields("SystemEnabled", SystemEnabled);
  fields("SystemUnlockPrereq", SystemUnlockPrereq);
  fields("MissionCooldownSeconds", MissionCooldownSeconds);
  fields("SkipCostsByCategory", SkipCostsByCategory);
  fields("RewardIDsByCategory", RewardIDsByCategory);
  fields("PanelMessageText", PanelMessageText);
}
