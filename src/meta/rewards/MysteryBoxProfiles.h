#pragma once

#include <string>
#include <vector>

#include "framework/content/LiveOpsVariableProfile.h"

/// One thing that a box may give.
class MysteryBoxLoot : public Describable {
 public:
  std::string Id;
  int32_t Value = 0;
  /// Its chance beside all others of the slot.
  float Weight = 0;

  void Describe(Fields& fields) override {
    fields("Id", Id);
    fields("Value", Value);
    fields("Weight", Weight);
  }
};

/// Amounts of one item. They are left out while the player hasn't unlocked the first one.
class MysteryBoxLootOptions : public Describable {
 public:
  std::vector<MysteryBoxLoot> Options;

  void Describe(Fields& fields) override { fields("Options", Options); }
};

/// The options of one slot, by group.
using MysteryBoxItemSlotLootTable = OrderedMap<std::string, MysteryBoxLootOptions>;

/// What is in a box: one thing for each slot.
class MysteryBoxProfile : public Describable {
 public:
  /// The look of the box.
  std::string BoxType;
  bool IsCustom = false;
  std::string Identifier;
  /// For the team.
  std::string TeamDisplayName = "Please Name Me";
  std::vector<MysteryBoxItemSlotLootTable> ItemSlots;

  void Describe(Fields& fields) override;
};

/// Boxes by their ids.
class RewardsMysteryBoxesProfile : public LiveOpsVariableProfile {
 public:
  OrderedMap<std::string, MysteryBoxProfile> MysteryBoxes;

  void Describe(Fields& fields) override {
    LiveOpsVariableProfile::Describe(fields);
    fields("MysteryBoxes", MysteryBoxes);
  }

 protected:
  using LiveOpsVariableProfile::LiveOpsVariableProfile;
};

/// The four boxes that everybody knows.
class StandardRewardsMysteryBoxesProfile : public RewardsMysteryBoxesProfile {
 public:
  static constexpr const char* CLASS_ID = "StandardRewardsMysteryBoxesProfile";
  static constexpr const char* ContentVariableKey = "MysteryBoxes.Standard";

  StandardRewardsMysteryBoxesProfile() : RewardsMysteryBoxesProfile(CLASS_ID) {}
  /// One coin in each.
  void LoadDefaults() override;
};

/// Boxes for special occasions.
class CustomRewardsMysteryBoxesProfile : public RewardsMysteryBoxesProfile {
 public:
  static constexpr const char* CLASS_ID = "CustomRewardsMysteryBoxesProfile";
  static constexpr const char* ContentVariableKey = "MysteryBoxes.Custom";

  CustomRewardsMysteryBoxesProfile() : RewardsMysteryBoxesProfile(CLASS_ID) {}
};

/// Which places of the map give which boxes.
class RewardsMysteryBoxTriggerPointsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "RewardsMysteryBoxTriggerPointsProfile";
  static constexpr const char* ContentVariableKey = "MysteryBoxes.LevelTriggers";

  // The occasions; a gate's also names the number of its skipped levels.
  static constexpr const char* LevelGroupKey = "Level";
  static constexpr const char* BossLevelGroupKey = "BossLevel";
  static constexpr const char* ShopGroupKey = "Shop";
  static constexpr const char* GateSkipPrefixGroupKey = "GateSkip";

  bool BossLevelsAllowMysteryBox = true;
  /// The player's first diamond box; empty: as all others.
  std::string DiamondBoxFTUEMysteryBoxIdentifier;
  /// By the exported location of the node: the boxes by occasion.
  OrderedMap<std::string, OrderedMap<std::string, std::string>> MysteryBoxIdentifierGroupsByNodeLocation;

  RewardsMysteryBoxTriggerPointsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override;
};
