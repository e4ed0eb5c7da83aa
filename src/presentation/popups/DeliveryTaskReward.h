#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "framework/economy/RewardGrant.h"
#include "presentation/skeletons/StaticSpineCharacter.h"

/// Rewards for a task of a delivery, and the character who thanks the player.
struct DeliveryTaskReward {
  std::vector<RewardGrant> Rewards;
  /// Empty: the standard text.
  std::string Thanks;
  std::optional<StaticSpineCharacterDisplayData> Character;
  /// Marks the task as rewarded. Called immediately before the rewards are granted, so that both changes are
  /// saved together. Returns false if the player has already received the rewards.
  std::function<bool()> MayGrant;
};
