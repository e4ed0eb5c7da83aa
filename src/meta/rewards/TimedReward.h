#pragma once

#include <limits>
#include <string>

#include "framework/core/Fields.h"

/// An item that is unlimited for a certain time.
class TimedReward : public Describable {
 public:
  /// Id of the item without the time.
  std::string RewardId;
  /// Device time in milliseconds.
  int64_t TimeWhenRewardEnds = 0;
  /// Value of TimeWhenRewardEnds for items that events without an end make unlimited.
  static constexpr int64_t WithoutEnd = std::numeric_limits<int64_t>::max();

  TimedReward() = default;
  TimedReward(std::string rewardId, int64_t end) : RewardId(std::move(rewardId)), TimeWhenRewardEnds(end) {}
  static constexpr const char* REWARD_ID_PREFIX = "time-limited";
  /// For example "time-limited!lives_unrestricted!30". Parsed by TimedRewardId::Parse.
  static std::string GenerateTimedRewardIdentifier(const std::string& rewardId, int32_t timeLimitInMinutes) {
    return REWARD_ID_PREFIX + ("!" + rewardId) + "!" + std::to_string(timeLimitInMinutes);
  }

  /// Returns whether this is the id of an item that is unlimited for a time, which starts when it is granted.
  static bool IsTimed(const std::string& id) { return id.find(REWARD_ID_PREFIX) != id.npos; }

  void Describe(Fields& fields) override {
    fields("RewardId", RewardId);
    fields("TimeWhenRewardEnds", TimeWhenRewardEnds);
  }
  bool operator==(const TimedReward& other) const {
    return RewardId == other.RewardId && TimeWhenRewardEnds == other.TimeWhenRewardEnds;
  }
};
