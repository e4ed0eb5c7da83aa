/*
 * Hands each grant to all modules that support its id, so one grant can be handled several times,
 * and joins their completions into one callback. Modules are keyed by their class and must be
 * added before AsyncInitialize, since a later one isn't initialized here. The static functions
 * turn grants into analytics parameters.
 */
#include "framework/economy/RewardablesManager.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"

namespace {
const Logger logger("RewardablesManager");
}

void RewardablesManager::AddModule(std::shared_ptr<RewardablesModule> module) {
  if (!module) return;
  // The arguments of Add may be evaluated in either order, so typeid can't read the object through
  // the pointer that is moved from.
  const RewardablesModule& known = *module;
  _modules.Add(typeid(known), std::move(module));
}

void RewardablesManager::AsyncInitialize(std::function<void()> callback) {
  // Iterates over a copy, so that Initialize may add modules.
  for (const auto& module : _modules.Values()) module->Initialize();
  SafeInvoke(callback);
}

void RewardablesManager::RewardAll(const std::vector<RewardGrant>& grants, const std::string& sourceOfReward,
                                   std::function<void()> onGrantRewardsCompletion) {
  struct Order {
    std::shared_ptr<RewardablesModule> Module;
    const RewardGrant& Grant;
  };
  // Collected in full before any module runs: one that completes at once would otherwise bring the
  // count to zero early. Two grants, one with two modules and one with a single module, give 3
  // orders.
  std::vector<Order> orders;
  for (const RewardGrant& grant : grants) {
    const size_t before = orders.size();
    for (const auto& [type, module] : _modules) {
      if (module->DoesSupportRewardable(grant.Id)) orders.push_back({module, grant});
    }
    if (orders.size() == before) logger.Warn("unknown reward \"{}\" from {}", grant.Id, sourceOfReward);
  }
  if (orders.empty()) {
    SafeInvoke(onGrantRewardsCompletion);
    return;
  }
  const auto left = std::make_shared<size_t>(orders.size());
  const std::function<void()> onDone = [left,
                                        onGrantRewardsCompletion = std::move(onGrantRewardsCompletion)] {
    // The check keeps an extra call after the last one from wrapping the unsigned count.
    if (*left > 0 && --*left == 0) SafeInvoke(onGrantRewardsCompletion);
  };
  for (const Order& order : orders) order.Module->Reward(order.Grant, sourceOfReward, onDone);
}

std::vector<std::string> RewardablesManager::GetAllPossibleRewardables() const {
  std::vector<std::string> all;
  for (const auto& [type, module] : _modules) {
    for (std::string& id : module->GetAllPossibleRewardables()) all.push_back(std::move(id));
  }
  return all;
}

AnalyticsParameters RewardablesManager::GetQuantityParamsForRewards(const std::vector<RewardGrant>& rewards) {
  AnalyticsParameters parameters;
  if (rewards.size() == 1) {
    parameters.Set(BaseAnalytics::Parameters::ItemName, rewards[0].Id);
    parameters.Set(BaseAnalytics::Parameters::Quantity, rewards[0].Amount);
  }
  parameters.Set(BaseAnalytics::Parameters::ItemGroup, BuildItemGroupString(rewards));
  return parameters;
}

std::string RewardablesManager::BuildItemGroupString(const std::vector<RewardGrant>& rewards) {
  std::string text = "{";
  for (const RewardGrant& reward : rewards) text += reward.Id + "," + std::to_string(reward.Amount) + ";";
  return text + "}";
}
