#pragma once

#include "framework/content/Content.h"
#include "framework/economy/RewardablesManager.h"
#include "meta/rewards/MysteryBoxProfiles.h"
#include "meta/rewards/MysteryBoxRewardResult.h"

class GateNodeProfile;
class LevelNodeProfile;
class NodeProfile;
class NodeProgressProfile;
class PlayerManager;
class ShopNodeProfile;

/// The mystery boxes: which place of the map gives which, and what is in them. `Open` draws what a box holds,
/// a popup shows it, and `Claim` gives it to the player. In between it stands in the player's document, so
/// that a game that ends then loses nothing.
class MysteryBoxModule : public RewardablesModule {
 public:
  static constexpr const char* MysteryBoxPrefix = "mystery_";
  static constexpr const char* MysteryBoxBronze = "mystery_bronze";
  static constexpr const char* MysteryBoxSilver = "mystery_silver";
  static constexpr const char* MysteryBoxGold = "mystery_gold";
  static constexpr const char* MysteryBoxDiamond = "mystery_diamond";

  explicit MysteryBoxModule(PlayerManager& player) : _player(player) {}

  /// Shows an opened box and claims it when the player has seen it. Without this, boxes are claimed at once.
  std::function<void(const MysteryBoxRewardResultPtr& box, std::function<void()> onClaimed)> ShowBox;

  // Boxes by their ids: one of the four tiers or a custom one.
  /// Null when there is no such box.
  MysteryBoxRewardResultPtr Open(const std::string& boxId, const std::string& source);
  /// Shows an opened box, then claims it.
  void Show(const MysteryBoxRewardResultPtr& box, std::function<void()> onClaimed = nullptr);
  /// Only the first time gives something.
  void Claim(const MysteryBoxRewardResultPtr& box, std::function<void()> onClaimed = nullptr);
  /// Shows what was opened and never claimed, since the game ended before, one box after the other.
  void ShowUnclaimed(std::function<void()> onClaimed);
  bool HasUnclaimed() const;
  /// The look of the box; the bronze one's when there is no such box.
  std::string GetBoxTypeForMysteryBoxID(const std::string& boxId) const;

  /// For a won level that completed its node: gives what there is for that, keeps the box for the popups of
  /// the level's end, and says which box it is, or "NONE".
  std::string AttemptRewardMysteryBox(const NodeProfile& node, const NodeProgressProfile& progress);

  // What the end of a level gives. Null: nothing.
  MysteryBoxRewardResultPtr GetMysteryBoxRewardsForGateWithNumberOfSkips(const GateNodeProfile& gate,
                                                                         int numberOfSkips);
  MysteryBoxRewardResultPtr GetMysteryBoxRewardsForShopCompletion(const ShopNodeProfile& shop);
  MysteryBoxRewardResultPtr GetMysteryBoxRewardsForBossLevel(const LevelNodeProfile& level);
  MysteryBoxRewardResultPtr GetMysteryBoxRewardsForLevel(const LevelNodeProfile& level);
  MysteryBoxRewardResultPtr GetMysteryBoxRewardsForMission(const std::string& boxId);
  std::string GetMysteryBoxTypeForShop(const ShopNodeProfile& shop) const;
  /// The id of the box that the fragments open.
  std::string GetDiamondMysteryBox(bool hasOpenedADiamondBox) const;

  // The box of the last level, which waits for its popup.
  void AddCompletionReward(MysteryBoxRewardResultPtr box) { _pendingRewardToDisplay = std::move(box); }
  const MysteryBoxRewardResultPtr& GetCompletionReward() const { return _pendingRewardToDisplay; }
  void RemoveCompletionReward() { _pendingRewardToDisplay = nullptr; }

  /// From the lowest on.
  static std::vector<std::string> GetMysteryBoxTiers();
  static std::string GetMysteryBoxTypeForNumberOfSkips(int numberOfSkips);
  static std::string GetDefaultMysteryBoxTypeForBossLevels() { return MysteryBoxBronze; }

  std::vector<std::string> GetAllPossibleRewardables() const override { return GetMysteryBoxTiers(); }
  bool DoesSupportRewardable(const std::string& identifier) const override {
    return identifier.find(MysteryBoxPrefix) != std::string::npos;
  }
  bool Reward(const RewardGrant& reward, const std::string& sourceOfReward,
              std::function<void()> onGrantRewardCompletion) override;

 private:
  struct Box {
    std::string Type;
    const MysteryBoxProfile* Profile = nullptr;
  };
  Box Find(const std::string& boxId) const;
  /// Empty when the place gives none then.
  std::string BoxIdFor(const std::string& nodeLocation, const std::string& occasion) const;

  PlayerManager& _player;
  Content<StandardRewardsMysteryBoxesProfile> _standardBoxes{ContentChange::AtOnce};
  Content<CustomRewardsMysteryBoxesProfile> _customBoxes{ContentChange::AtOnce};
  Content<RewardsMysteryBoxTriggerPointsProfile> _triggerPoints{ContentChange::AtOnce};
  MysteryBoxRewardResultPtr _pendingRewardToDisplay;
};
