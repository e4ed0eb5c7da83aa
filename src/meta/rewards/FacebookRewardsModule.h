#pragma once

#include <string>
#include <vector>

#include "framework/content/Content.h"
#include "framework/economy/RewardGrant.h"

/// One-time reward for connecting to the social network.
class FacebookRewardsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "FacebookRewardsProfile";
  static constexpr const char* ContentVariableKey = "Rewards.Facebook";

  std::vector<RewardGrant> ConnectionRewards;

  FacebookRewardsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override;
  void LoadDefaults() override;
};

/// Provides the reward. The caller grants it after connecting the player.
class FacebookRewardsModule {
 public:
  const std::vector<RewardGrant>& GenerateRewards() const { return _rules->ConnectionRewards; }
  /// For example "+50". Empty if there are no coins.
  std::string GetRewardString() const;

 private:
  Content<FacebookRewardsProfile> _rules;
};
