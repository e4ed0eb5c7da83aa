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

/// Manages mystery boxes: their places on the map and their contents. `Open` draws the contents, a popup
/// shows them, and `Claim` grants them. Opened boxes are stored in the player's document, so nothing is lost
/// if the game ends before `Claim`. Timed rewards of events wait there, too, as boxes without a type.
class MysteryBoxModule : public RewardablesModule {
 public:
  static constexpr const char* MysteryBoxPrefix = "mystery_";
  static constexpr const char* MysteryBoxBronze = "mystery_bronze";
  static constexpr const char* MysteryBoxSilver = "mystery_silver";
  static constexpr const char* MysteryBoxGold = "mystery_gold";
  static constexpr const char* MysteryBoxDiamond = "mystery_diamond";

  explicit MysteryBoxModule(PlayerManager& player) : _player(player) {}

  /// Shows an opened box and claims it afterwards. Without this function, boxes are claimed immediately.
  std::function<void(const MysteryBoxRewardResultPtr& box, std::function<void()> onClaimed)> ShowBox;

  // Boxes are identified by one of the four tiers or a custom id.
  // Returns null if there is no such box. uniqueId: id of the opened box; empty: a random one.
  MysteryBoxRewardResultPtr Open(const std::string& boxId, const std::string& source,
                                 const std::string& uniqueId = "");
  /// Stores a reward like an opened box: a timed reward of an event, whose time starts when it is claimed, or
  /// a box that only newer versions have.
  void Keep(const RewardGrant& reward);
  /// Shows an opened box and then claims it. A kept reward is claimed immediately.
  void Show(const MysteryBoxRewardResultPtr& box, std::function<void()> onClaimed = nullptr);
  /// Grants the contents. Further calls for the same box only run onClaimed. box: copied, since this removes
  /// the box from the player's document.
  void Claim(MysteryBoxRewardResultPtr box, std::function<void()> onClaimed = nullptr);
  /// Shows all opened but unclaimed boxes in sequence, for example after the game ended unexpectedly. Those
  /// with rewards of newer versions wait for an update, or for another device of the player.
  void ShowUnclaimed(std::function<void()> onClaimed);
  bool HasUnclaimed() const { return FindUnclaimed() != nullptr; }
  /// Appearance of the box. Falls back to that of the bronze box.
  std::string GetBoxTypeForMysteryBoxID(const std::string& boxId) const;

  /// Call this when a won level has completed its node. Opens the node's box, if any, and keeps it for the
  /// popups after the level. Shops also give a diamond fragment. Returns the type of the box, or "NONE".
  std::string AttemptRewardMysteryBox(const NodeProfile& node, const NodeProgressProfile& progress);

  // Open the box for a completed node or task. Return null if there is none.
  MysteryBoxRewardResultPtr GetMysteryBoxRewardsForGateWithNumberOfSkips(const GateNodeProfile& gate,
                                                                         int numberOfSkips);
  MysteryBoxRewardResultPtr GetMysteryBoxRewardsForShopCompletion(const ShopNodeProfile& shop);
  MysteryBoxRewardResultPtr GetMysteryBoxRewardsForBossLevel(const LevelNodeProfile& level);
  MysteryBoxRewardResultPtr GetMysteryBoxRewardsForLevel(const LevelNodeProfile& level);
  MysteryBoxRewardResultPtr GetMysteryBoxRewardsForMission(const std::string& boxId);
  std::string GetMysteryBoxTypeForShop(const ShopNodeProfile& shop) const;
  /// Returns the id of the diamond box, which may be a special one the first time.
  std::string GetDiamondMysteryBox(bool hasOpenedADiamondBox) const;

  // Box from the last won level, if it hasn't been shown yet.
  void AddCompletionReward(MysteryBoxRewardResultPtr box) { _pendingRewardToDisplay = std::move(box); }
  const MysteryBoxRewardResultPtr& GetCompletionReward() const { return _pendingRewardToDisplay; }
  void RemoveCompletionReward() { _pendingRewardToDisplay = nullptr; }

  /// Returns the rewards of a payment with ids for its boxes, the first of which is the payment's, and for
  /// its timed rewards. If two offline devices grant the payment, each of them counts once. See
  /// `GoodsRecords`.
  static std::vector<RewardGrant> OfPayment(const std::string& paymentId, std::vector<RewardGrant> rewards);

  /// Lowest tier first.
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
  MysteryBoxRewardResultPtr FindUnclaimed() const;
  /// Returns an empty id if there is no box for this occasion.
  std::string BoxIdFor(const std::string& nodeLocation, const std::string& occasion) const;
  /// Returns null if the node has no box for this occasion.
  MysteryBoxRewardResultPtr OpenFor(const NodeProfile& node, const std::string& occasion,
                                    const std::string& source);

  PlayerManager& _player;
  Content<StandardRewardsMysteryBoxesProfile> _standardBoxes{ContentChange::AtOnce};
  Content<CustomRewardsMysteryBoxesProfile> _customBoxes{ContentChange::AtOnce};
  Content<RewardsMysteryBoxTriggerPointsProfile> _triggerPoints{ContentChange::AtOnce};
  MysteryBoxRewardResultPtr _pendingRewardToDisplay;
};
