/*
 * Supplies the connection reward from tunable content, with 50 coins as the default, and formats
 * its coin part for display.
 */
#include "meta/rewards/FacebookRewardsModule.h"

#include <algorithm>

#include "meta/rewards/RewardIds.h"

void FacebookRewardsProfile::Describe(Fields& fields) {
  LiveOpsVariableProfile::Describe(fields);
  fields("ConnectionRewards", ConnectionRewards);
}

void FacebookRewardsProfile::LoadDefaults() {
  ConnectionRewards = {{RewardIds::Coin, 50}};
}

std::string FacebookRewardsModule::GetRewardString() const {
  // Just the first coin entry counts; other rewards don't appear in the text.
  const auto coins = std::ranges::find(GenerateRewards(), RewardIds::Coin, &RewardGrant::Id);
  return coins == GenerateRewards().end() ? "" : "+" + std::to_string(coins->Amount);
}
