#pragma once

#include "framework/economy/RewardablesManager.h"

class PlayerManager;

/// Grants coins, lives, boosters, diamond fragments and timed rewards.
class PlayerRewardModule : public RewardablesModule {
 public:
  explicit PlayerRewardModule(PlayerManager& player) : _player(player) {}

  /// Updates the display of timed rewards. Installed by `GameContext`.
  std::function<void()> UpdateDisplays;

  std::vector<std::string> GetAllPossibleRewardables() const override;
  bool DoesSupportRewardable(const std::string& identifier) const override;
  bool Reward(const RewardGrant& reward, const std::string& sourceOfReward,
              std::function<void()> onGrantRewardCompletion) override;

 private:
  PlayerManager& _player;
};
