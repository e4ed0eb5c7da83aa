/*
 * Routes each reward by its id to the player's inventory that stores it: timed rewards, wallet,
 * lives, fragments or boosters. The grant happens first, then the completion callback runs.
 */
#include "meta/rewards/PlayerRewardModule.h"

#include <algorithm>

#include "framework/analytics/AttributesService.h"
#include "framework/core/SafeInvoke.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/BoosterOptions.h"
#include "meta/player/DiamondFragmentInventoryModule.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/player/WalletModule.h"
#include "meta/rewards/RewardIds.h"
#include "meta/rewards/TimedReward.h"

// Lists what this version can name. MysteryBoxModule holds back stored boxes with rewards outside
// the known lists, so a new kind of reward belongs here as well as in Reward.
std::vector<std::string> PlayerRewardModule::GetAllPossibleRewardables() const {
  std::vector<std::string> ids = BoosterOptions::Available();
  ids.insert(ids.end(), {RewardIds::LivesUnrestricted, RewardIds::LivesRegeneratable, RewardIds::Coin,
                         RewardIds::DiamondFragment});
  return ids;
}

// Accepts more than GetAllPossibleRewardables returns: any id starting with booster_ passes, even
// if this version doesn't list it.
bool PlayerRewardModule::DoesSupportRewardable(const std::string& identifier) const {
  // Also boosters of newer versions: the player may have them on another device, or use them after an update.
  return TimedReward::IsTimed(identifier) || identifier.starts_with("booster_") ||
         std::ranges::count(GetAllPossibleRewardables(), identifier) > 0;
}

bool PlayerRewardModule::Reward(const RewardGrant& reward, const std::string& sourceOfReward,
                                std::function<void()> onGrantRewardCompletion) {
  // Timed rewards are tested before all fixed ids, and their Amount isn't used.
  if (TimedReward::IsTimed(reward.Id)) {
    _player.TimedRewardInventoryModule.AddNewlyActiveTimeReward(reward.Id);
    SafeInvoke(UpdateDisplays);
  } else if (reward.Id == RewardIds::Coin) {
    _player.WalletModule.Gift(reward.Amount, sourceOfReward);
    AttributesService::Update(true);
  } else if (reward.Id == RewardIds::LivesUnrestricted) {
    _player.LivesModule.AddLives(reward.Amount, false, sourceOfReward);
  } else if (reward.Id == RewardIds::LivesRegeneratable) {
    _player.LivesModule.AddLives(reward.Amount, true, sourceOfReward);
  } else if (reward.Id == RewardIds::DiamondFragment) {
    _player.DiamondFragmentsModule.AddFragments(reward.Amount);
  } else {
    // Everything not matched above is treated as a booster, so a new kind of reward needs its own
    // branch before this one.
    _player.BoosterInventoryModule.GiftBooster(reward.Id, sourceOfReward, reward.Amount);
  }
  SafeInvoke(onGrantRewardCompletion);
  return true;
}
