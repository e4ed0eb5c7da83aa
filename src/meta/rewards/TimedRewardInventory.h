#pragma once

#include "framework/profiles/Dto.h"
#include "meta/rewards/TimedReward.h"

/// Timed rewards, at most one per item. May include expired ones.
class TimedRewardInventory : public PlayerRecord<TimedRewardInventory> {
 public:
  /// By reward id.
  OrderedMap<std::string, TimedReward> ActiveTimedRewards;

  void Merge(const TimedRewardInventory& local, const TimedRewardInventory& cache,
             const TimedRewardInventory& remote) override;
  void Describe(Fields& fields) override;
};
