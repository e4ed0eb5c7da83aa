/*
 * Compares amounts with the largest or smallest ones known from shipped content and advises on
 * those that differ at least tenfold. Learn has to see the shipped content first, since FindSlips
 * only reads the collected limits. Both go through the same ForEach functions, so amounts are
 * grouped under the same keys when they are learnt and when they are checked. Rewards and prices
 * without a learnt counterpart are skipped, while tasks share a single limit.
 */
#include "validation/UsualAmounts.h"

#include <set>

#include "guidance/missions/model/Objective.h"
#include "liveops/events/ReferenceReporter.h"
#include "meta/rewards/MysteryBoxProfiles.h"
#include "meta/rewards/TimedReward.h"
#include "meta/rewards/TimedRewardId.h"
#include "meta/store/Product.h"

namespace {

/// A slip changes an amount at least by this factor.
constexpr int Factor = 10;

/// Calls back with each reward, its amount or minutes, and a key for the rewards to compare it with.
template <class Action>
void ForEachReward(const Describable& content, const Action& action) {
  // Addresses of the rewards that belong to products. This needs a visit that reaches a product
  // before its rewards, or they would be grouped as gifts.
  std::set<const Describable*> sold;
  const auto add = [&](const std::string& id, int64_t amount, const std::string& group,
                       const std::string& place) {
    // Timed rewards are compared by total minutes, whatever their duration: 2 rewards of 30
    // minutes count as 60, like one of 60 minutes. An id that can't be parsed is compared as a
    // plain one.
    const auto timed = TimedReward::IsTimed(id) ? TimedRewardId::Parse(id) : std::nullopt;
    if (timed) return action(id, amount * timed->Minutes, group + "minutes of " + timed->BaseRewardId, place);
    action(id, amount, group + id, place);
  };
  ContentReferences::Visit(content, [&](const Describable& object, const std::string& place) {
    if (const auto* product = dynamic_cast<const Product*>(&object)) {
      for (const RewardGrant& reward : product->Rewards) sold.insert(&reward);
    } else if (const auto* reward = dynamic_cast<const RewardGrant*>(&object)) {
      add(reward->Id, reward->Amount, sold.contains(reward) ? "sold " : "", place);
    } else if (const auto* loot = dynamic_cast<const MysteryBoxLoot*>(&object)) {
      // Loot shares its keys with rewards that aren't sold.
      add(loot->Id, loot->Value, "", place);
    }
  });
}

/// Calls back with each product that costs coins.
template <class Action>
void ForEachPrice(const Describable& content, const Action& action) {
  ContentReferences::Visit(content, [&](const Describable& object, const std::string& place) {
    const auto* product = dynamic_cast<const Product*>(&object);
    // Free products are left out. A learnt price of 0 would disable the lower limit, and a checked
    // price of 0 would always fall below it.
    if (product && product->CostType == CostType::InGameCoins && product->GetCost() > 0)
      action(*product, product->GetCost(), place);
  });
}

/// Calls back with each number of things that players have to collect or do.
template <class Action>
void ForEachTask(const Describable& content, const Action& action) {
  ContentReferences::Visit(content, [&](const Describable& object, const std::string& place) {
    if (const auto* task = dynamic_cast<const Objective*>(&object)) action(task->ProgressRequired, place);
  });
}

}  // namespace

void UsualAmounts::Learn(const Describable& content) {
  ForEachReward(content, [&](const std::string&, int64_t amount, const std::string& key, const std::string&) {
    _largestReward[key] = std::max(_largestReward[key], amount);
  });
  ForEachPrice(content, [&](const Product& product, float price, const std::string&) {
    // The first price of an Identifier sets both ends, and later ones widen the range: 100 and
    // then 250 give 100 to 250.
    Range& usual = _prices.try_emplace(product.Identifier, Range{price, price}).first->second;
    usual = {std::min(usual.Smallest, price), std::max(usual.Largest, price)};
  });
  ForEachTask(content,
              [&](int amount, const std::string&) { _longestTask = std::max(_longestTask, amount); });
}

std::vector<ContentReferences::Finding> UsualAmounts::FindSlips(const Describable& content) const {
  std::vector<ContentReferences::Finding> findings;
  ForEachReward(content,
                [&](const std::string& id, int64_t amount, const std::string& key, const std::string& place) {
                  const auto usual = _largestReward.find(key);
                  // With a usual amount of 5, 50 is reported and 49 isn't.
                  if (usual != _largestReward.end() && amount >= Factor * usual->second)
                    ReferenceReporter(findings, place)
                        .Advice("the reward \"{}\" is huge: {} instead of at most {} in the game", id, amount,
                                usual->second);
                });
  ForEachPrice(content, [&](const Product& product, float price, const std::string& place) {
    const auto usual = _prices.find(product.Identifier);
    if (usual == _prices.end()) return;
    const auto [smallest, largest] = usual->second;
    // For a range of 100 to 250, prices from 2500 up and from 10 down are reported.
    if (price >= Factor * largest || Factor * price <= smallest)
      ReferenceReporter(findings, place)
          .Advice(
              "the product \"{}\" costs {} coins instead of {} in the game", product.UniqueId, price,
              smallest == largest ? fmt::format("{}", smallest) : fmt::format("{} to {}", smallest, largest));
  });
  ForEachTask(content, [&](int amount, const std::string& place) {
    // Dividing the amount can't overflow, unlike multiplying the limit. With a longest task of 30,
    // 300 is reported, but 299 isn't, since 299 / 10 is 29.
    if (amount / Factor >= _longestTask)
      ReferenceReporter(findings, place)
          .Advice("the task is huge: {} instead of at most {} in the game", amount, _longestTask);
  });
  return findings;
}
