#pragma once

#include <vector>

#include "framework/content/Content.h"
#include "framework/economy/RewardGrant.h"

class PlayerManager;

/// What watching a video gives, and how many may be watched.
class VideoAdRewardsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "VideoAdRewardsProfile";
  static constexpr const char* ContentVariableKey = "Rewards.VideoAds";

  std::vector<RewardGrant> SuccessfulWatchRewards;
  bool GlobalAllowVideoAds = true;
  int32_t MaxVideosAvailable = 0;
  /// Minutes until one more may be watched; below 1: any number at any time.
  int32_t VideoRechargeTimeMin = 0;
  bool OutOfLivesPopupAllowsVideoAds = true;

  VideoAdRewardsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override;
  void LoadDefaults() override;
};

/// Decides whether the player may watch a video for a reward.
class VideoAdRewardsModule {
 public:
  /// The player must outlive it.
  explicit VideoAdRewardsModule(PlayerManager& player) : _player(player) {}

  const std::vector<RewardGrant>& GenerateRewards() const { return _rules->SuccessfulWatchRewards; }
  bool AreVideoAdsAllowed(bool forOutOfLivesPopup);
  /// To be called for each video that was watched to its end.
  void MarkVideoAsWatched();

 private:
  bool IsRechargingDisabled() const { return _rules->VideoRechargeTimeMin < 1; }
  void CheckForVideoAdRegeneration();

  PlayerManager& _player;
  Content<VideoAdRewardsProfile> _rules{ContentChange::AtOnce};
};
