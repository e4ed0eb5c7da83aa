#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/economy/RewardGrant.h"

/// Contents of an opened box, or a timed reward of an event. Stored in the player's document until they are
/// claimed.
struct MysteryBoxRewardResult : Describable {
  /// Unique for each opened box.
  std::string Id;
  /// Appearance of the box. Empty for timed rewards, which have no box.
  std::string Type;
  std::vector<RewardGrant> Rewards;

  void Describe(Fields& fields) override {
    fields("Id", Id);
    fields("Type", Type);
    fields("Rewards", Rewards);
  }
};
using MysteryBoxRewardResultPtr = std::shared_ptr<const MysteryBoxRewardResult>;
