/*
 * Checks that RewardablesManager hands grants to the modules that support them and reports
 * completion once, and how it describes grants for analytics. The test modules keep the callbacks
 * they are given, so a test decides when a module is done. They are added before RewardAll so that
 * they take part in it.
 */
#include "framework/core/Services.h"
#include "framework/economy/RewardablesManager.h"

#include <gtest/gtest.h>

namespace {

/// Handles one id and completes its grants on request.
template <int Kind>
class Module : public RewardablesModule {
 public:
  explicit Module(std::string id) : _id(std::move(id)) {}
  std::vector<std::string> GetAllPossibleRewardables() const override { return {_id}; }
  bool DoesSupportRewardable(const std::string& identifier) const override { return identifier == _id; }
  bool Reward(const RewardGrant& reward, const std::string&, std::function<void()> done) override {
    Given += reward.Amount;
    Done.push_back(std::move(done));
    return true;
  }
  // Keeps the callbacks, so a second call runs them again.
  void EndAll() {
    for (const auto& done : Done) done();
  }
  int Given = 0;
  std::vector<std::function<void()>> Done;

 private:
  std::string _id;
};

TEST(RewardablesManager, CompletesOnceWhenEveryModuleIsDone) {
  Provided<RewardablesManager> manager;
  auto coins = std::make_shared<Module<1>>("coins");
  auto bonus = std::make_shared<Module<2>>("coins");
  manager.AddModule(coins);
  manager.AddModule(bonus);
  // Has the same type as the first module, which GetModule still returns.
  manager.AddModule(std::make_shared<Module<1>>("ignored"));
  EXPECT_EQ(manager.GetModule<Module<1>>(), coins);

  int completed = 0;
  // Both modules support coins, and each gets the full 5. The unknown id doesn't hold back
  // completion.
  manager.RewardAll({{"coins", 5}, {"nobody knows it", 1}}, "test", [&] { ++completed; });
  EXPECT_EQ(coins->Given, 5);
  EXPECT_EQ(bonus->Given, 5);
  coins->EndAll();
  EXPECT_EQ(completed, 0);
  bonus->EndAll();
  // A module that reports twice must not complete the rewards twice.
  bonus->EndAll();
  EXPECT_EQ(completed, 1);

  // With no module to wait for, completion comes before RewardAll returns, which makes 1 + 2 = 3.
  manager.RewardAll({}, "test", [&] { ++completed; });
  manager.RewardAll({{"nobody knows it", 1}}, "test", [&] { ++completed; });
  EXPECT_EQ(completed, 3);
}

TEST(RewardablesManager, DescribesGrantsForAnalytics) {
  EXPECT_EQ(RewardablesManager::BuildItemGroupString({{"c", 100}, {"b", 2}}), "{c,100;b,2;}");
  // Several grants give one parameter, a single grant gives three.
  EXPECT_EQ(RewardablesManager::GetQuantityParamsForRewards({{"c", 100}, {"b", 2}}).size(), 1u);
  EXPECT_EQ(RewardablesManager::GetQuantityParamsForRewards({{"c", 100}}).size(), 3u);
}

}  // namespace
