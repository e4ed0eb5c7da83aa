/*
 * Limits videos by a stock in the player's data that regains one video per recharge period. There
 * is no timer: elapsed time is credited when the stock is queried or a video is marked as watched.
 */
#include "meta/rewards/VideoAdRewardsModule.h"

#include <algorithm>

#include "framework/values/TimeUtils.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/rewards/RewardIds.h"

void VideoAdRewardsProfile::Describe(Fields& fields) {
  LiveOpsVariableProfile::Describe(fields);
  fields("SuccessfulWatchRewards", SuccessfulWatchRewards);
  fields("GlobalAllowVideoAds", GlobalAllowVideoAds);
  fields("MaxVideosAvailable", MaxVideosAvailable);
  fields("VideoRechargeTimeMin", VideoRechargeTimeMin);
  fields("OutOfLivesPopupAllowsVideoAds", OutOfLivesPopupAllowsVideoAds);
}

void VideoAdRewardsProfile::LoadDefaults() {
  SuccessfulWatchRewards = {{RewardIds::LivesRegeneratable, 1}};
  MaxVideosAvailable = 5;
  VideoRechargeTimeMin = 60;
}

bool VideoAdRewardsModule::AreVideoAdsAllowed(bool forOutOfLivesPopup) {
  if (!_rules->GlobalAllowVideoAds) return false;
  if (forOutOfLivesPopup && !_rules->OutOfLivesPopupAllowsVideoAds) return false;
  // Has to come before the regeneration, which divides by the period.
  if (IsRechargingDisabled()) return true;
  CheckForVideoAdRegeneration();
  return _player.PlayerData().VideoAdsData.QuantityOfVideoAdsAllowed > 0;
}

void VideoAdRewardsModule::MarkVideoAsWatched() {
  if (IsRechargingDisabled()) return;
  --_player.PlayerData().VideoAdsData.QuantityOfVideoAdsAllowed;
  // If the stock was full, this starts the recharge, because the quantity is now below the
  // maximum.
  CheckForVideoAdRegeneration();
}

void VideoAdRewardsModule::CheckForVideoAdRegeneration() {
  int32_t& quantity = _player.PlayerData().VideoAdsData.QuantityOfVideoAdsAllowed;
  int64_t& start = _player.PlayerData().VideoAdsData.TimeVideoAdRegenerationStarted;
  const int64_t period = _rules->VideoRechargeTimeMin * TimeUtils::MILLISECONDS_IN_A_MIN;
  const int64_t now = TimeUtils::GetTimeNowInMilliseconds();
  if (quantity < _rules->MaxVideosAvailable) {
    // The device's clock may have been set back.
    if (start <= 0 || start > now + period) start = now;
    const int64_t regained =
        std::clamp<int64_t>((now - start) / period, 0, int64_t{_rules->MaxVideosAvailable} - quantity);
    quantity += static_cast<int32_t>(regained);
    // Advances by whole periods only, so that the remainder counts towards the next video. With a
    // period of 60 minutes and 150 minutes passed, two videos are regained and 30 minutes stay
    // credited.
    start += regained * period;
  }
  // Also trims the stock after the maximum has been lowered. A start of 0 means that no recharge
  // is running.
  if (quantity >= _rules->MaxVideosAvailable) {
    quantity = _rules->MaxVideosAvailable;
    start = 0;
  }
}
