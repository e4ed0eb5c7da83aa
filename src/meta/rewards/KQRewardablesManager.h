#pragma once

#include "framework/economy/RewardablesManager.h"
#include "meta/rewards/FacebookRewardsModule.h"
#include "meta/rewards/VideoAdRewardsModule.h"

class PlayerManager;

/// Supports all rewards of this game. Owned by the application context.
class KQRewardablesManager : public RewardablesManager {
 public:
  /// player must outlive this object.
  explicit KQRewardablesManager(PlayerManager& player);

  VideoAdRewardsModule VideoAds;
  FacebookRewardsModule Facebook;
};
