#pragma once

#include "framework/profiles/Dto.h"
#include "meta/rewards/TimedReward.h"

/// The timed rewards that run, at most one for each thing. Ended ones stay until somebody clears them away.
class TimedRewardInventory : public PlayerRecord<TimedRewardInventory> {
 public:
  /// By the reward's id.
  OrderedMap<std::string, TimedReward> ActiveTimedRewards;

  void Merge(const TimedRewardInventory& local, const TimedRewardInventory& cache,
             const TimedRewardInventory& remote) override;
  void Describe(Fields& fields) override { fields("ActiveTimedRewards", ActiveTimedRewards); }
};
