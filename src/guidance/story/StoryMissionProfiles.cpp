/*
 * Describes the content behind deliveries: their definitions, the list on offer and the settings
 * by tier. Definitions are kept apart from the offer, so a delivery can leave the list and still
 * be found by its id.
 */
#include "guidance/story/StoryMissionProfiles.h"

#include "framework/values/ListUtils.h"

bool StoryMissionDataProfile::IsMissionStoryDeprecated(const std::string& id) const {
  // An empty id is never deprecated, even if the list contains an empty entry.
  return !id.empty() && ListUtils::Contains(DeprecatedIds, id);
}

void StoryMissionDataProfile::Describe(Fields& fields) {
  LiveOpsVariableProfile::Describe(fields);
  fields("StoryMissionsByUniqueID", StoryMissionsByUniqueID);
  fields("DeprecatedIds", DeprecatedIds);
}

void StoryMissionListProfile::Describe(Fields& fields) {
  LiveOpsVariableProfile::Describe(fields);
  fields("FirstStoryMissionUniqueID", FirstStoryMissionUniqueID);
  fields("ActiveStoryMissionUniqueIDs", ActiveStoryMissionUniqueIDs);
}

void CoinCostAndTimeExtensionData::Describe(Fields& fields) {
  fields("CoinCost", CoinCost);
  fields("AmountOfTimeExtensionMilliseconds", AmountOfTimeExtensionMilliseconds);
}

void StoryTierSettings::Describe(Fields& fields) {
  fields("Tier", Tier);
  fields("CostAndTimeData", CostAndTimeData);
  fields("DefaultRewards", DefaultRewards);
}

CoinCostAndTimeExtensionData StoryMissionSystemSettingsProfile::FallBackCoinCostData() {
  CoinCostAndTimeExtensionData data;
  data.CoinCost = 40;
  // Three hours: 3 * 60 * 60 * 1000 milliseconds.
  data.AmountOfTimeExtensionMilliseconds = 10'800'000;
  return data;
}

const StoryTierSettings* StoryMissionSystemSettingsProfile::GetTier(int tier) const {
  // The keys are decimal numbers as text: tier 2 looks for "2" and then for "0". The result points
  // into the map, so it must not outlive a change of the settings.
  const StoryTierSettings* settings = SettingsByTier.Find(std::to_string(tier));
  return settings ? settings : SettingsByTier.Find("0");
}

void StoryMissionSystemSettingsProfile::LoadDefaults() {
  // The index operator creates the entry, so GetTier finds a price for any tier as long as the
  // content doesn't replace these defaults. The default rewards stay empty.
  SettingsByTier["0"].CostAndTimeData = FallBackCoinCostData();
}

void StoryMissionSystemSettingsProfile::Describe(Fields& fields) {
  LiveOpsVariableProfile::Describe(fields);
  fields("SystemEnabled", SystemEnabled);
  fields("SystemUnlockRequirements", SystemUnlockRequirements);
  fields("ShouldShowNarratives", ShouldShowNarratives);
  fields("SettingsByTier", SettingsByTier);
}
