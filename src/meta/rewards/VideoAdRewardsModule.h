#pragma once

#include <vector>

#include "framework/content/Content.h"
#include "framework/economy/RewardGrant.h"

class PlayerManager;

/// Rewards for videos, and the limit for watching them.
class VideoAdRewardsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "VideoAdRewardsProfile";
  static constexpr const char* ContentVariableKey = "Rewards.VideoAds";

  std::vector<RewardGrant> SuccessfulWatchRewards;
  bool GlobalAllowVideoAds = true;
  int32_t MaxVideosAvailable = 0;
  /// Minutes until another video is available. Below 1: unlimited.
  int32_t VideoRechargeTimeMin = 0;
  bool OutOfLivesPopupAllowsVideoAds = true;

  VideoAdRewardsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override;
  void LoadDefaults() override;
};

/// Determines whether the player can watch a video for a reward.
class VideoAdRewardsModule {
 public:
  /// player must outlive this object.
  explicit VideoAdRewardsModule(PlayerManager& player) : _player(player) {}

  const std::vector<RewardGrant>& GenerateRewards() const { return _rules->SuccessfulWatchRewards; }
  bool AreVideoAdsAllowed(bool forOutOfLivesPopup);
  /// Call it for each completely watched video.
  void MarkVideoAsWatched();

 private:
  bool IsRechargingDisabled() const { return _rules->VideoRechargeTimeMin < 1; }
  void CheckForVideoAdRegeneration();

  PlayerManager& _player;
  Content<VideoAdRewardsProfile> _rules{ContentChange::AtOnce};
};
