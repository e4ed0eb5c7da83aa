/*
 * Turns box ids into concrete rewards and sees that each stored box is granted once. Open finds
 * the profile, draws at most one item per slot and puts the result into the player's
 * UnclaimedBoxes. Claim moves it to ClaimedBoxes and hands the rewards to RewardablesManager,
 * which can lead back to Reward for boxes inside boxes. In between, a box may wait for a popup or
 * for ShowUnclaimed, which works through what is left over. Completed nodes enter through
 * AttemptRewardMysteryBox, where the ids of opened boxes derive from the node's location.
 */
#include "meta/rewards/MysteryBoxModule.h"

#include <algorithm>

#include <spdlog/fmt/fmt.h>

#include "context/KQAnalyticsOptions.h"
#include "framework/analytics/AttributesService.h"
#include "framework/content/LiveOpsVariableService.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/values/GlobalRandomManager.h"
#include "framework/values/Guid.h"
#include "framework/values/NormalWeightCalculationResults.h"
#include "meta/catalogue/NodeProfile.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/rewards/RewardIds.h"
#include "meta/rewards/RewardableItemSettings.h"
#include "meta/rewards/TimedReward.h"

namespace {

const Logger logger("MysteryBoxModule");
using Triggers = RewardsMysteryBoxTriggerPointsProfile;
constexpr const char* BossLevelId = "profile_level_boss";

/// Returns the shipped contents of a standard box.
const MysteryBoxProfile* FindShipped(const std::string& tier) {
  using Boxes = StandardRewardsMysteryBoxesProfile;
  const auto shipped =
      Services::Need<LiveOpsVariableService>().Defaults().GetDefaultsProfile(Boxes::ContentVariableKey);
  const auto* boxes = dynamic_cast<const Boxes*>(shipped.get());
  return boxes ? boxes->MysteryBoxes.Find(tier) : nullptr;
}

// The group's first option decides for the whole group, so its options must share one item.
// Options must not be empty, which Draw checks first.
bool IsLocked(const MysteryBoxLootOptions& group) {
  return Services::Need<RewardableItemSettings>().IsLocked(group.Options.front().Id);
}

/// Id of the reward for completing the node. The same on all devices, so that it counts once.
std::string PaymentIdOf(const NodeProfile& node) {
  return "won " + NodeLocation(&node).Export();
}

/// Chooses a random item from the slot's available options. Returns null if there are none.
const MysteryBoxLoot* Draw(const MysteryBoxItemSlotLootTable& slot) {
  std::vector<const MysteryBoxLoot*> options;
  Weights weights;
  for (const auto& [key, group] : slot) {
    if (group.Options.empty() || IsLocked(group)) continue;
    for (const MysteryBoxLoot& option : group.Options) {
      // The key is the option's index in the list. Options with the same Id but different amounts
      // thus keep separate weights, and the rolled key leads straight back to the option. Weights
      // compete across all groups of the slot, not within each group.
      weights.Set(std::to_string(options.size()), option.Weight);
      options.push_back(&option);
    }
  }
  if (options.empty()) return nullptr;
  return options[std::stoul(NormalWeightCalculationResults::Roll(weights, GlobalRandomManager::GetRandom()))];
}

}  // namespace

// Tiers are checked first, so a custom box can't replace a standard one. A tier's type is its own
// id, whatever BoxType says, while a custom box takes its type from BoxType. A null Profile means
// that there is no such box.
MysteryBoxModule::Box MysteryBoxModule::Find(const std::string& boxId) const {
  if (std::ranges::count(GetMysteryBoxTiers(), boxId)) {
    // Remote content may contain only some of the boxes. For the others, the shipped contents are used.
    const MysteryBoxProfile* tuned = _standardBoxes->MysteryBoxes.Find(boxId);
    return {boxId, tuned ? tuned : FindShipped(boxId)};
  }
  const MysteryBoxProfile* custom = _customBoxes->MysteryBoxes.Find(boxId);
  return {custom ? custom->BoxType : "", custom};
}

MysteryBoxRewardResultPtr MysteryBoxModule::Open(const std::string& boxId, const std::string& source,
                                                 const std::string& uniqueId) {
  const Box box = Find(boxId);
  // Leaves before anything is stored, counted or sent, so callers can try another box with the
  // same uniqueId.
  if (!box.Profile) return nullptr;
  const auto result = std::make_shared<MysteryBoxRewardResult>();
  // Short, because the ids of claimed boxes are kept.
  result->Id = uniqueId.empty() ? MakeGuid().substr(0, 13) : uniqueId;
  result->Type = box.Type;
  std::string rewardText;
  for (const MysteryBoxItemSlotLootTable& slot : box.Profile->ItemSlots) {
    const MysteryBoxLoot* loot = Draw(slot);
    // A slot whose items are all locked or missing gives nothing, so a box can have fewer rewards
    // than slots.
    if (!loot) continue;
    result->Rewards.emplace_back(loot->Id, loot->Value);
    rewardText += (rewardText.empty() ? "" : ", ") + loot->Id;
  }
  // An empty box isn't stored, but it is still counted and returned. Claiming it later finds
  // nothing to remove and just runs the callback.
  if (!result->Rewards.empty()) _player.PlayerData().UnclaimedBoxes.push_back(result);

  using Parameters = KQAnalyticsParameterOptions;
  AnalyticsEventService::Send(
      KQAnalyticsEventOptions::CollectMysteryBox,
      {{BaseAnalytics::Parameters::Source, source},
       {BaseAnalytics::Parameters::ItemName, box.Type},
       {Parameters::MysterBoxLocation, ""},
       {Parameters::RewardType, rewardText},
       {Parameters::ItemGroup, RewardablesManager::BuildItemGroupString(result->Rewards)}});
  ++_player.PlayerData().History.Spend.NumberOfMysteryBoxesCollected;
  AttributesService::Update(true);
  return result;
}

// Type stays empty, which makes Show skip the popup and Claim use the message source. The reward's
// BoxId becomes the stored id, so that a payment granted on two devices can be recognized as the
// same.
void MysteryBoxModule::Keep(const RewardGrant& reward) {
  const auto kept = std::make_shared<MysteryBoxRewardResult>();
  kept->Id = reward.BoxId.empty() ? MakeGuid().substr(0, 13) : reward.BoxId;
  kept->Rewards = {reward};
  _player.PlayerData().UnclaimedBoxes.push_back(kept);
}

void MysteryBoxModule::Show(const MysteryBoxRewardResultPtr& box, std::function<void()> onClaimed) {
  // With ShowBox set, box must not be null. The popup then takes over both the claim and the
  // callback.
  if (ShowBox && !box->Type.empty()) {
    ShowBox(box, std::move(onClaimed));
  } else {
    Claim(box, std::move(onClaimed));
  }
}

void MysteryBoxModule::Claim(MysteryBoxRewardResultPtr box, std::function<void()> onClaimed) {
  // Compared by id, because the player's document may have been replaced by one with copies of the boxes.
  const auto isBox = [&](const auto& other) { return box && other->Id == box->Id; };
  // Removal comes before granting: a repeated call finds nothing and grants nothing, and boxes
  // opened by the rewards can be added to the list without disturbing it. A null box matches no
  // entry and ends here, too.
  if (std::erase_if(_player.PlayerData().UnclaimedBoxes, isBox) == 0) return SafeInvoke(onClaimed);
  _player.PlayerData().ClaimedBoxes.AddPayment(box->Id, box->Rewards);
  // Boxes among the rewards need other ids, because merges remove boxes whose id is claimed.
  Services::Need<RewardablesManager>().RewardAll(OfPayment(box->Id + " in", box->Rewards),
                                                 box->Type.empty()
                                                     ? LiveOpsMessageEntryPointOptions::MessageReward
                                                     : CollectionSourceOptions::MysteryBox,
                                                 std::move(onClaimed));
}

// Returns the first stored box whose rewards can all be granted by this version. A single unknown
// reward holds back the whole box. Custom boxes aren't in the list of possible rewards, hence the
// extra lookup with Find.
MysteryBoxRewardResultPtr MysteryBoxModule::FindUnclaimed() const {
  const auto known = Services::Need<RewardablesManager>().GetAllPossibleRewardables();
  // Without this check, ShowUnclaimed could run forever: claiming an unknown box makes Reward keep
  // it again under a new id, where the next search would find it.
  const auto isKnown = [&](const RewardGrant& reward) {
    return TimedReward::IsTimed(reward.Id) || std::ranges::count(known, reward.Id) > 0 ||
           Find(reward.Id).Profile;
  };
  const auto& boxes = _player.PlayerData().UnclaimedBoxes;
  const auto found = std::ranges::find_if(
      boxes, [&](const auto& box) { return std::ranges::all_of(box->Rewards, isKnown); });
  return found == boxes.end() ? nullptr : *found;
}

void MysteryBoxModule::ShowUnclaimed(std::function<void()> onClaimed) {
  const MysteryBoxRewardResultPtr box = FindUnclaimed();
  if (!box) return SafeInvoke(onClaimed);
  // Each round searches anew, since claiming can add boxes. The box must be claimed before the
  // callback runs, otherwise the same one is found again. The lambda holds this, so the module
  // must outlive an open popup.
  Show(box, [this, onClaimed = std::move(onClaimed)] { ShowUnclaimed(onClaimed); });
}

std::string MysteryBoxModule::GetBoxTypeForMysteryBoxID(const std::string& boxId) const {
  const Box box = Find(boxId);
  return box.Profile ? box.Type : MysteryBoxBronze;
}

// For a gate node, progress must be a GateProgressProfile, because the cast isn't checked. A
// shop's fragment is granted at once and doesn't depend on whether a box was found.
std::string MysteryBoxModule::AttemptRewardMysteryBox(const NodeProfile& node,
                                                      const NodeProgressProfile& progress) {
  MysteryBoxRewardResultPtr box;
  if (const auto* gate = dynamic_cast<const GateNodeProfile*>(&node)) {
    box = GetMysteryBoxRewardsForGateWithNumberOfSkips(
        *gate, static_cast<const GateProgressProfile&>(progress).NumberOfSkippedLevels);
  } else if (const auto* shop = dynamic_cast<const ShopNodeProfile*>(&node)) {
    box = GetMysteryBoxRewardsForShopCompletion(*shop);
    const RewardGrant fragment(RewardIds::DiamondFragment, 1);
    // The suffix keeps this payment apart from the shop's box, which uses the plain node id.
    _player.PlayerData().ClaimedBoxes.AddPayment(PaymentIdOf(node) + " shard", {fragment});
    Services::Need<RewardablesManager>().Reward(fragment, CollectionSourceOptions::Shop);
  } else if (const auto* level = dynamic_cast<const LevelNodeProfile*>(&node)) {
    const bool isBoss = level->Mini && level->Mini->Setup && level->Mini->Setup->Id == BossLevelId;
    box = isBoss ? GetMysteryBoxRewardsForBossLevel(*level) : GetMysteryBoxRewardsForLevel(*level);
  }
  // A box with rewards but no type also reports NONE. Its rewards remain in UnclaimedBoxes, where
  // ShowUnclaimed can find them.
  if (!box || box->Rewards.empty() || box->Type.empty()) return "NONE";
  AddCompletionReward(box);
  // Without a popup the rewards are granted right away, though the box stays available as
  // completion reward. Claiming it again does no harm, as it is no longer in the list.
  if (!ShowBox) Claim(box);
  return box->Type;
}

std::string MysteryBoxModule::BoxIdFor(const std::string& nodeLocation, const std::string& occasion) const {
  const auto* boxes = _triggerPoints->MysteryBoxIdentifierGroupsByNodeLocation.Find(nodeLocation);
  return boxes ? boxes->Get(occasion) : "";
}

MysteryBoxRewardResultPtr MysteryBoxModule::OpenFor(const NodeProfile& node, const std::string& occasion,
                                                    const std::string& source) {
  return Open(BoxIdFor(NodeLocation(&node).Export(), occasion), source, PaymentIdOf(node));
}

// The number must match exactly: two skips look for GateSkip2, and without that entry the gate has
// no box, even if GateSkip1 exists.
MysteryBoxRewardResultPtr MysteryBoxModule::GetMysteryBoxRewardsForGateWithNumberOfSkips(
    const GateNodeProfile& gate, int numberOfSkips) {
  return OpenFor(gate, Triggers::GateSkipPrefixGroupKey + std::to_string(numberOfSkips),
                 CollectionSourceOptions::Gate);
}

MysteryBoxRewardResultPtr MysteryBoxModule::GetMysteryBoxRewardsForShopCompletion(
    const ShopNodeProfile& shop) {
  if (auto box = OpenFor(shop, Triggers::ShopGroupKey, CollectionSourceOptions::Shop)) return box;
  logger.Error("No Mystery Box Found for Shop: {0}, giving default Bronze.", NodeLocation(&shop).Export());
  // The bronze box gets the same payment id as the configured one would, so the shop still counts
  // once.
  return Open(MysteryBoxBronze, CollectionSourceOptions::Shop, PaymentIdOf(shop));
}

MysteryBoxRewardResultPtr MysteryBoxModule::GetMysteryBoxRewardsForBossLevel(const LevelNodeProfile& level) {
  if (!_triggerPoints->BossLevelsAllowMysteryBox) return nullptr;
  return OpenFor(level, Triggers::BossLevelGroupKey, CollectionSourceOptions::BossLevel);
}

MysteryBoxRewardResultPtr MysteryBoxModule::GetMysteryBoxRewardsForLevel(const LevelNodeProfile& level) {
  return OpenFor(level, Triggers::LevelGroupKey, CollectionSourceOptions::Level);
}

// No unique id is passed, so each call opens a separate box with a random id.
MysteryBoxRewardResultPtr MysteryBoxModule::GetMysteryBoxRewardsForMission(const std::string& boxId) {
  return Open(boxId, CollectionSourceOptions::MissionReward);
}

// Uses the same lookup and the same bronze fallback as GetMysteryBoxRewardsForShopCompletion, so
// the type shown beforehand fits the box given later. Change both together.
std::string MysteryBoxModule::GetMysteryBoxTypeForShop(const ShopNodeProfile& shop) const {
  const std::string location = NodeLocation(&shop).Export();
  const Box box = Find(BoxIdFor(location, Triggers::ShopGroupKey));
  if (box.Profile) return box.Type;
  logger.Warn("No Mystery Box Found for Shop: {0}", location);
  return MysteryBoxBronze;
}

std::string MysteryBoxModule::GetDiamondMysteryBox(bool hasOpenedADiamondBox) const {
  const std::string& first = _triggerPoints->DiamondBoxFTUEMysteryBoxIdentifier;
  // The special box must exist in the content; otherwise even the first box is the normal diamond
  // one.
  return !hasOpenedADiamondBox && Find(first).Profile ? first : MysteryBoxDiamond;
}

// Payment p with a box, a coin, a second box and a timed reward gives the ids p, none, p 1 and p
// time 0. The numbers follow the order of the list, so devices must pass the rewards in the same
// order to get equal ids.
std::vector<RewardGrant> MysteryBoxModule::OfPayment(const std::string& paymentId,
                                                     std::vector<RewardGrant> rewards) {
  if (paymentId.empty()) return rewards;
  int boxes = 0, timed = 0;
  for (RewardGrant& reward : rewards) {
    if (TimedReward::IsTimed(reward.Id)) {
      reward.BoxId = fmt::format("{} time {}", paymentId, timed++);
    } else if (reward.Id.find(MysteryBoxPrefix) != std::string::npos) {
      reward.BoxId = boxes == 0 ? paymentId : fmt::format("{} {}", paymentId, boxes);
      ++boxes;
    }
  }
  return rewards;
}

std::vector<std::string> MysteryBoxModule::GetMysteryBoxTiers() {
  return {MysteryBoxBronze, MysteryBoxSilver, MysteryBoxGold, MysteryBoxDiamond};
}

// Fewer skips give a better box: 0 is gold, 1 is silver, 2 or more is bronze.
std::string MysteryBoxModule::GetMysteryBoxTypeForNumberOfSkips(int numberOfSkips) {
  if (numberOfSkips < 1) return MysteryBoxGold;
  return numberOfSkips == 1 ? MysteryBoxSilver : MysteryBoxBronze;
}

bool MysteryBoxModule::Reward(const RewardGrant& reward, const std::string& sourceOfReward,
                              std::function<void()> onGrantRewardCompletion) {
  const MysteryBoxRewardResultPtr box = Open(reward.Id, sourceOfReward, reward.BoxId);
  if (!box) {
    logger.Error("there is no box {}", reward.Id);
    // The reward isn't lost, so the method can report success for an unknown box as well.
    Keep(reward);
    SafeInvoke(onGrantRewardCompletion);
  } else {
    Show(box, std::move(onGrantRewardCompletion));
  }
  return true;
}
