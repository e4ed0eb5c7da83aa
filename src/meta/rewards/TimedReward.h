#pragma once

#include <string>

#include "framework/core/Fields.h"

/// Something that the player may use without limit for a while.
class TimedReward : public Describable {
 public:
  /// What it is, without the time.
  std::string RewardId;
  /// Device time in milliseconds.
  int64_t TimeWhenRewardEnds = 0;

  TimedReward() = default;
  TimedReward(std::string rewardId, int64_t end) : RewardId(std::move(rewardId)), TimeWhenRewardEnds(end) {}
  void Describe(Fields& fields) override {
    fields("RewardId", RewardId);
    fields("TimeWhenRewardEnds", TimeWhenRewardEnds);
  }
  bool operator==(const TimedReward& other) const {
    return RewardId == other.RewardId && TimeWhenRewardEnds == other.TimeWhenRewardEnds;
  }
};
