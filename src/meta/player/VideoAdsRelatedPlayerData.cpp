/*
 * Merges the number of available videos and the start of their recharge from three copies of the
 * record.
 */
#include "meta/player/VideoAdsRelatedPlayerData.h"

#include "framework/profiles/MergeUtils.h"

void VideoAdsRelatedPlayerData::Merge(const VideoAdsRelatedPlayerData& local,
                                      const VideoAdsRelatedPlayerData& cache,
                                      const VideoAdsRelatedPlayerData& remote) {
  const int32_t allowed = MergeUtils::MergeInt(
      local.QuantityOfVideoAdsAllowed, cache.QuantityOfVideoAdsAllowed, remote.QuantityOfVideoAdsAllowed);
  const int64_t localStart = local.TimeVideoAdRegenerationStarted;
  const int64_t cachedStart = cache.TimeVideoAdRegenerationStarted;
  const int64_t remoteStart = remote.TimeVideoAdRegenerationStarted;
  int64_t start = std::max({localStart, cachedStart, remoteStart});
  // The side that changed the start wins, even with a smaller value: cache 500, local 0 and remote
  // 500 give 0, so a stopped recharge stays stopped. The latest start counts only if both sides
  // changed it.
  if (localStart == cachedStart) {
    start = remoteStart;
  } else if (remoteStart == cachedStart) {
    start = localStart;
  }
  QuantityOfVideoAdsAllowed = allowed;
  TimeVideoAdRegenerationStarted = start;
}
