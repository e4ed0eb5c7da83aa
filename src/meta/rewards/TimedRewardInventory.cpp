/*
 * Merges timed rewards three ways: the cache is the base that shows what the local side has added
 * or removed, and these changes are applied to the remote side. Expired rewards are dropped first.
 */
#include "meta/rewards/TimedRewardInventory.h"

#include "framework/values/TimeUtils.h"

void TimedRewardInventory::Merge(const TimedRewardInventory& local, const TimedRewardInventory& cache,
                                 const TimedRewardInventory& remote) {
  const int64_t now = TimeUtils::GetTimeNowInMilliseconds();
  const auto running = [now](const TimedRewardInventory& side) {
    OrderedMap<std::string, TimedReward> rewards;
    for (const auto& [id, reward] : side.ActiveTimedRewards) {
      if (reward.TimeWhenRewardEnds > now) rewards.Set(id, reward);
    }
    return rewards;
  };
  const auto localRewards = running(local);
  const auto cachedRewards = running(cache);
  auto merged = running(remote);
  for (const auto& [id, reward] : localRewards) {
    if (const TimedReward* other = merged.Find(id)) {
      // For an item on both sides, the later end wins.
      if (reward.TimeWhenRewardEnds > other->TimeWhenRewardEnds) merged.Set(id, reward);
    } else if (!cachedRewards.Contains(id)) {
      // Added locally since the cache. If the cache had it, the remote side has removed it, and it
      // stays removed.
      merged.Set(id, reward);
    }
  }
  for (const auto& [id, reward] : cachedRewards) {
    if (!localRewards.Contains(id)) merged.Remove(id);
  }
  ActiveTimedRewards = std::move(merged);
}

void TimedRewardInventory::Describe(Fields& fields) {
  fields("ActiveTimedRewards", ActiveTimedRewards);
}
