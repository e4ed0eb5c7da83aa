#pragma once

#include <functional>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "framework/analytics/AnalyticsEventService.h"
#include "framework/economy/RewardGrant.h"
#include "framework/threading/AsyncSeries.h"

/// Handles grants of the rewards that it supports. Several modules can support the same reward.
class RewardablesModule {
 public:
  virtual ~RewardablesModule() = default;
  virtual void Initialize() {}
  virtual std::vector<std::string> GetAllPossibleRewardables() const = 0;
  virtual bool DoesSupportRewardable(const std::string& identifier) const = 0;
  /// Must call the completion exactly once, even if granting fails. sourceOfReward is reported to analytics.
  virtual bool Reward(const RewardGrant& reward, const std::string& sourceOfReward,
                      std::function<void()> onGrantRewardCompletion) = 0;
};

/// Grants rewards through the modules that support them. Owned by the application context. Main thread only.
class RewardablesManager : public IAsyncInitializable {
 public:
  /// Ignores modules of a class that was already added.
  void AddModule(std::shared_ptr<RewardablesModule> module);
  /// Returns the module of exactly this class, or null.
  template <class T>
  std::shared_ptr<T> GetModule() const {
    return std::static_pointer_cast<T>(_modules.Get(typeid(T)));
  }
  void AsyncInitialize(std::function<void()> callback) override;

  /// Calls back once, when all grants are complete. Grants without a module count as complete.
  void RewardAll(const std::vector<RewardGrant>& grants, const std::string& sourceOfReward,
                 std::function<void()> onGrantRewardsCompletion = nullptr);
  void Reward(const RewardGrant& grant, const std::string& sourceOfReward) {
    RewardAll({grant}, sourceOfReward);
  }
  std::vector<std::string> GetAllPossibleRewardables() const;

  /// Parameters that describe the grants in analytics events.
  static AnalyticsParameters GetQuantityParamsForRewards(const std::vector<RewardGrant>& rewards);
  /// For example "{coins,100;lives,2;}".
  static std::string BuildItemGroupString(const std::vector<RewardGrant>& rewards);

 private:
  OrderedMap<std::type_index, std::shared_ptr<RewardablesModule>> _modules;
};
