/*
 * Finds rewards that are far larger than usual. Learn must have seen the shipped content before
 * FindHuge is called, and it can be called for several contents, since it only raises the stored
 * amounts. Both go through ForEachReward, so they build the same keys for the same kind of reward.
 * Rewards whose key was never learned are passed over, as there is nothing to compare them with.
 */
#include "validation/RewardSizes.h"

#include <set>

#include "liveops/events/ReferenceReporter.h"
#include "meta/rewards/MysteryBoxProfiles.h"
#include "meta/rewards/TimedReward.h"
#include "meta/rewards/TimedRewardId.h"
#include "meta/store/Product.h"

namespace {

// Factor from which an amount is reported: if at most 50 are usual, 500 are huge and 499 aren't.
constexpr int64_t Huge = 10;

/// Calls back with each reward, its amount or minutes, and a key for the rewards to compare it with.
template <class Action>
void ForEachReward(const Describable& content, const Action& action) {
  // Rewards of products are recognised by their address. This relies on the visit reaching a
  // product before its rewards.
  std::set<const Describable*> sold;
  const auto add = [&](const std::string& id, int64_t amount, const std::string& group,
                       const std::string& place) {
    const auto timed =
        id.starts_with(TimedReward::REWARD_ID_PREFIX) ? TimedRewardId::Parse(id) : std::nullopt;
    // Timed rewards are compared by their total time, whatever the length of one: 2 rewards of 30
    // minutes count as 60 minutes of the base reward, the same as 1 reward of 60 minutes.
    if (timed) return action(id, amount * timed->Minutes, group + "minutes of " + timed->BaseRewardId, place);
    action(id, amount, group + id, place);
  };
  ContentReferences::Visit(content, [&](const Describable& object, const std::string& place) {
    if (const auto* product = dynamic_cast<const Product*>(&object)) {
      for (const RewardGrant& reward : product->Rewards) sold.insert(&reward);
    } else if (const auto* reward = dynamic_cast<const RewardGrant*>(&object)) {
      // The prefix gives sold rewards a key of their own, so a large pack in the store doesn't
      // raise the limit for gifts.
      add(reward->Id, reward->Amount, sold.contains(reward) ? "sold " : "", place);
    } else if (const auto* loot = dynamic_cast<const MysteryBoxLoot*>(&object)) {
      add(loot->Id, loot->Value, "", place);
    }
  });
}

}  // namespace

void RewardSizes::Learn(const Describable& content) {
  ForEachReward(content, [&](const std::string&, int64_t amount, const std::string& key, const std::string&) {
    // A new key starts with 0, so its first positive amount becomes the largest.
    _largest[key] = std::max(_largest[key], amount);
  });
}

std::vector<ContentReferences::Finding> RewardSizes::FindHuge(const Describable& content) const {
  std::vector<ContentReferences::Finding> findings;
  ForEachReward(content,
                [&](const std::string& id, int64_t amount, const std::string& key, const std::string& place) {
                  // An unknown key has to be told from an amount of 0: ten times 0 is 0, and each
                  // reward would count as huge.
                  const auto usual = _largest.find(key);
                  if (usual != _largest.end() && amount >= Huge * usual->second)
                    ReferenceReporter(findings, place)
                        .Advice("the reward \"{}\" is huge: {} instead of at most {} in the game", id, amount,
                                usual->second);
                });
  return findings;
}
