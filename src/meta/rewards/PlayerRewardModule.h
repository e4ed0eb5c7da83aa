#pragma once

#include "framework/economy/RewardablesManager.h"

class PlayerManager;

/// Gives what the player's own modules keep: coins, lives, boosters, diamond fragments and things to use
/// without limit for a while.
class PlayerRewardModule : public RewardablesModule {
 public:
  explicit PlayerRewardModule(PlayerManager& player) : _player(player) {}

  /// Shows what is free to use for a while. Set by who knows the views.
  std::function<void()> UpdateDisplays;

  std::vector<std::string> GetAllPossibleRewardables() const override;
  bool DoesSupportRewardable(const std::string& identifier) const override;
  bool Reward(const RewardGrant& reward, const std::string& sourceOfReward,
              std::function<void()> onGrantRewardCompletion) override;

 private:
  PlayerManager& _player;
};
