/*
 * Registers one module for mystery boxes and one for timed rewards, boosters, coins, lives and
 * fragments.
 */
#include "meta/rewards/KQRewardablesManager.h"

#include "meta/rewards/MysteryBoxModule.h"
#include "meta/rewards/PlayerRewardModule.h"

KQRewardablesManager::KQRewardablesManager(PlayerManager& player) : VideoAds(player) {
  AddModule(std::make_shared<MysteryBoxModule>(player));
  AddModule(std::make_shared<PlayerRewardModule>(player));
}
