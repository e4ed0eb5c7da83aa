#pragma once

#include <string>
#include <vector>

#include "framework/content/Content.h"
#include "framework/economy/RewardGrant.h"

/// What the player gets, once, for connecting to the social network.
class FacebookRewardsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "FacebookRewardsProfile";
  static constexpr const char* ContentVariableKey = "Rewards.Facebook";

  std::vector<RewardGrant> ConnectionRewards;

  FacebookRewardsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override;
  void LoadDefaults() override;
};

/// Names that reward. Who connects the player gives it.
class FacebookRewardsModule {
 public:
  const std::vector<RewardGrant>& GenerateRewards() const { return _rules->ConnectionRewards; }
  /// The coins, as "+50"; empty when there are none.
  std::string GetRewardString() const;

 private:
  Content<FacebookRewardsProfile> _rules;
};
