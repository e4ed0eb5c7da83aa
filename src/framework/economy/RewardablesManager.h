#pragma once

#include <functional>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "framework/analytics/AnalyticsEventService.h"
#include "framework/economy/RewardGrant.h"
#include "framework/threading/AsyncSeries.h"

/// Knows how to give the player one kind of reward.
class RewardablesModule {
 public:
  virtual ~RewardablesModule() = default;
  virtual void Initialize() {}
  virtual std::vector<std::string> GetAllPossibleRewardables() const = 0;
  virtual bool DoesSupportRewardable(const std::string& identifier) const = 0;
  /// Must call the completion once when the grant is done, also when it fails. The source stands in
  /// analytics.
  virtual bool Reward(const RewardGrant& reward, const std::string& sourceOfReward,
                      std::function<void()> onGrantRewardCompletion) = 0;
};

/// Gives rewards to the player: hands each grant to the modules that know its id. Owned by the application
/// context. Main thread only.
class RewardablesManager : public IAsyncInitializable {
 public:
  /// A second module of the same class is ignored.
  void AddModule(std::shared_ptr<RewardablesModule> module);
  /// The module of exactly this class, or null.
  template <class T>
  std::shared_ptr<T> GetModule() const {
    return std::static_pointer_cast<T>(_modules.Get(typeid(T)));
  }
  void AsyncInitialize(std::function<void()> callback) override;

  /// Calls back once, when every module is done with every grant. Grants that no module knows count as done.
  void RewardAll(const std::vector<RewardGrant>& grants, const std::string& sourceOfReward,
                 std::function<void()> onGrantRewardsCompletion = nullptr);
  void Reward(const RewardGrant& grant, const std::string& sourceOfReward) {
    RewardAll({grant}, sourceOfReward);
  }
  std::vector<std::string> GetAllPossibleRewardables() const;

  /// What analytics events say about a list of grants.
  static AnalyticsParameters GetQuantityParamsForRewards(const std::vector<RewardGrant>& rewards);
  /// As "{coins,100;lives,2;}".
  static std::string BuildItemGroupString(const std::vector<RewardGrant>& rewards);

 private:
  OrderedMap<std::type_index, std::shared_ptr<RewardablesModule>> _modules;
};
