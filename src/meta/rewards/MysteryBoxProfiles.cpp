/*
 * Describes the box content and builds the default standard boxes. The defaults take their ids
 * from MysteryBoxModule, so each tier that its lookup treats as standard has an entry.
 */
#include "meta/rewards/MysteryBoxProfiles.h"

#include "meta/rewards/MysteryBoxModule.h"

void MysteryBoxProfile::Describe(Fields& fields) {
  fields("BoxType", BoxType);
  fields("IsCustom", IsCustom);
  fields("Identifier", Identifier);
  fields("TeamDisplayName", TeamDisplayName);
  fields("ItemSlots", ItemSlots);
}

void StandardRewardsMysteryBoxesProfile::LoadDefaults() {
  for (const std::string& tier : MysteryBoxModule::GetMysteryBoxTiers()) {
    MysteryBoxProfile box;
    box.BoxType = box.Identifier = box.TeamDisplayName = tier;
    MysteryBoxLoot coin;
    coin.Id = "coin";
    coin.Value = 1;
    // One slot with one group and one option: the box can yield a single coin and nothing else.
    // The group is created empty first and then filled through At.
    box.ItemSlots.push_back({{"coin", {}}});
    box.ItemSlots.back().At("coin").Options.push_back(coin);
    MysteryBoxes.Set(tier, box);
  }
}

void RewardsMysteryBoxTriggerPointsProfile::Describe(Fields& fields) {
  // The inherited fields come first; without this call they would be missing from the description.
  LiveOpsVariableProfile::Describe(fields);
  fields("BossLevelsAllowMysteryBox", BossLevelsAllowMysteryBox);
  fields("DiamondBoxFTUEMysteryBoxIdentifier", DiamondBoxFTUEMysteryBoxIdentifier);
  fields("MysteryBoxIdentifierGroupsByNodeLocation", MysteryBoxIdentifierGroupsByNodeLocation);
}
