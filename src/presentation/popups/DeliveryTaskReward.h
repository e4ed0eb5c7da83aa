#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "framework/economy/RewardGrant.h"
#include "presentation/skeletons/StaticSpineCharacter.h"

/// What the player gets for a task of a delivery, and who thanks him.
struct DeliveryTaskReward {
  std::vector<RewardGrant> Rewards;
  /// Empty: the usual words.
  std::string Thanks;
  std::optional<StaticSpineCharacterDisplayData> Character;
  /// Asked in the moment in which the rewards are granted, so that one save holds both. No: the player got
  /// them on another device while he was thanked.
  std::function<bool()> MayGrant;
};
