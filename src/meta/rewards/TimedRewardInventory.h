#pragma once

#include "framework/profiles/Dto.h"
#include "meta/rewards/TimedReward.h"

/// Active timed rewards, at most one per item. Expired ones stay until they are removed.
class TimedRewardInventory : public PlayerRecord<TimedRewardInventory> {
 public:
  /// By reward id.
  OrderedMap<std::string, TimedReward> ActiveTimedRewards;

  void Merge(const TimedRewardInventory& local, const TimedRewardInventory& cache,
             const TimedRewardInventory& remote) override;
  void Describe(Fields& fields) override { fields("ActiveTimedRewards", ActiveTimedRewards); }
};
