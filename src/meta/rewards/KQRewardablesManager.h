#pragma once

#include "framework/economy/RewardablesManager.h"
#include "meta/rewards/FacebookRewardsModule.h"
#include "meta/rewards/VideoAdRewardsModule.h"

class PlayerManager;

/// Everything that this game can give to its players. Owned by the application context.
class KQRewardablesManager : public RewardablesManager {
 public:
  /// The player must outlive it.
  explicit KQRewardablesManager(PlayerManager& player);

  VideoAdRewardsModule VideoAds;
  FacebookRewardsModule Facebook;
};
