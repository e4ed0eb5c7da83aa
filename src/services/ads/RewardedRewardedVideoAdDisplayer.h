#pragma once

#include "engine/core/Handle.h"
#include "framework/economy/RewardGrant.h"
#include "services/ads/AdsManager.h"

class Popup;

/// Plays a rewarded video, with a popup until the result is known and another one for the result:
/// `RewardedRewardedVideoAdDisplayer::ViewVideo("gate_skip", {{"coin", 30}}, onFailed, onRewarded);`
class RewardedRewardedVideoAdDisplayer
    : public IRewardedVideoAdDisplay,
      public std::enable_shared_from_this<RewardedRewardedVideoAdDisplayer> {
 public:
  using Action = std::function<void()>;

  /// rewards are only displayed; onAdRewarded must grant them. All actions are optional. Either onAdFailed or
  /// onAdRewarded is called once, onSuccessPopupClose after the player has closed the popup with the reward.
  static void ViewVideo(const std::string& entryPointForAnalytics, std::vector<RewardGrant> rewards,
                        Action onAdFailed, Action onAdRewarded, Action onSuccessPopupClose = nullptr);

  void AdNotShown() override;
  void AdWasSuccessful() override;
  void AdStarted() override {}

 private:
  void ShowVideo();
  void CloseProcessing();

  std::string _entryPointForAnalytics;
  std::vector<RewardGrant> _rewards;
  Action _onAdFailed, _onAdRewarded, _onSuccessPopupClose;
  Handle<Popup> _videoProcessingPopup;
};
