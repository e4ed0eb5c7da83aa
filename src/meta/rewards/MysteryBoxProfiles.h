#pragma once

#include <string>
#include <vector>

#include "framework/content/LiveOpsVariableProfile.h"

/// A possible content of a box.
class MysteryBoxLoot : public Describable {
 public:
  std::string Id;
  int32_t Value = 0;
  /// Weight relative to the other options of the slot.
  float Weight = 0;

  void Describe(Fields& fields) override {
    fields("Id", Id);
    fields("Value", Value);
    fields("Weight", Weight);
  }
};

/// Different amounts of an item. Skipped until the player has unlocked the item.
class MysteryBoxLootOptions : public Describable {
 public:
  std::vector<MysteryBoxLoot> Options;

  void Describe(Fields& fields) override { fields("Options", Options); }
};

/// Options of a slot, by group.
using MysteryBoxItemSlotLootTable = OrderedMap<std::string, MysteryBoxLootOptions>;

/// Contents of a box: one item per slot.
class MysteryBoxProfile : public Describable {
 public:
  /// Appearance of the box.
  std::string BoxType;
  bool IsCustom = false;
  std::string Identifier;
  /// Name in the team's tools.
  std::string TeamDisplayName = "Please Name Me";
  std::vector<MysteryBoxItemSlotLootTable> ItemSlots;

  void Describe(Fields& fields) override;
};

/// Boxes by id.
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

/// The four standard boxes.
class StandardRewardsMysteryBoxesProfile : public RewardsMysteryBoxesProfile {
 public:
  static constexpr const char* CLASS_ID = "StandardRewardsMysteryBoxesProfile";
  static constexpr const char* ContentVariableKey = "MysteryBoxes.Standard";

  StandardRewardsMysteryBoxesProfile() : RewardsMysteryBoxesProfile(CLASS_ID) {}
  /// Puts a coin into each box.
  void LoadDefaults() override;
};

/// Boxes for special occasions.
class CustomRewardsMysteryBoxesProfile : public RewardsMysteryBoxesProfile {
 public:
  static constexpr const char* CLASS_ID = "CustomRewardsMysteryBoxesProfile";
  static constexpr const char* ContentVariableKey = "MysteryBoxes.Custom";

  CustomRewardsMysteryBoxesProfile() : RewardsMysteryBoxesProfile(CLASS_ID) {}
};

/// Boxes for places on the map.
class RewardsMysteryBoxTriggerPointsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "RewardsMysteryBoxTriggerPointsProfile";
  static constexpr const char* ContentVariableKey = "MysteryBoxes.LevelTriggers";

  // Occasions. For gates, the number of skipped levels is appended.
  static constexpr const char* LevelGroupKey = "Level";
  static constexpr const char* BossLevelGroupKey = "BossLevel";
  static constexpr const char* ShopGroupKey = "Shop";
  static constexpr const char* GateSkipPrefixGroupKey = "GateSkip";

  bool BossLevelsAllowMysteryBox = true;
  /// The player's first diamond box. Empty: the normal one.
  std::string DiamondBoxFTUEMysteryBoxIdentifier;
  /// Box ids by the node's exported location, then by occasion.
  OrderedMap<std::string, OrderedMap<std::string, std::string>> MysteryBoxIdentifierGroupsByNodeLocation;

  RewardsMysteryBoxTriggerPointsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override;
};
