#pragma once

#include "framework/profiles/Dto.h"

/// Number of rewarded videos that the player can watch.
class VideoAdsRelatedPlayerData : public PlayerRecord<VideoAdsRelatedPlayerData> {
 public:
  int32_t QuantityOfVideoAdsAllowed = 5;
  /// Device time in milliseconds; 0 while no recharge is running.
  int64_t TimeVideoAdRegenerationStarted = 0;

  void Merge(const VideoAdsRelatedPlayerData& local, const VideoAdsRelatedPlayerData& cache,
             const VideoAdsRelatedPlayerData& remote) override;
  void Describe(Fields& fields) override {
    fields("QuantityOfVideoAdsAllowed", QuantityOfVideoAdsAllowed);
    fields("TimeVideoAdRegenerationStarted", TimeVideoAdRegenerationStarted);
  }
};
