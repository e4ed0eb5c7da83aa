#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/economy/RewardGrant.h"

/// What came out of a box. It waits in the player's document until the player claims it.
struct MysteryBoxRewardResult : Describable {
  /// Different for each opened box.
  std::string Id;
  /// The look of the box.
  std::string Type;
  std::vector<RewardGrant> Rewards;

  void Describe(Fields& fields) override {
    fields("Id", Id);
    fields("Type", Type);
    fields("Rewards", Rewards);
  }
};
using MysteryBoxRewardResultPtr = std::shared_ptr<const MysteryBoxRewardResult>;
