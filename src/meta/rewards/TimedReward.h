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
  static constexpr const char* REWARD_ID_PREFIX = "time-limited";
  /// "time-limited!lives_unrestricted!30". TimedRewardId::Parse reads it.
  static std::string GenerateTimedRewardIdentifier(const std::string& rewardId, int32_t timeLimitInMinutes) {
    return REWARD_ID_PREFIX + ("!" + rewardId) + "!" + std::to_string(timeLimitInMinutes);
  }

  void Describe(Fields& fields) override {
    fields("RewardId", RewardId);
    fields("TimeWhenRewardEnds", TimeWhenRewardEnds);
  }
  bool operator==(const TimedReward& other) const {
    return RewardId == other.RewardId && TimeWhenRewardEnds == other.TimeWhenRewardEnds;
  }
};
