#pragma once

#include "engine/core/Handle.h"
#include "framework/economy/RewardGrant.h"
#include "services/ads/AdsManager.h"

class Popup;

/// Leads the player through one rewarded video: a popup while it is fetched, and one that says how it went.
/// `RewardedRewardedVideoAdDisplayer::ViewVideo("gate_skip", {{"coin", 30}}, onFailed, onRewarded);`
class RewardedRewardedVideoAdDisplayer
    : public IRewardedVideoAdDisplay,
      public std::enable_shared_from_this<RewardedRewardedVideoAdDisplayer> {
 public:
  using Action = std::function<void()>;

  /// The rewards are only shown: the second action grants them. Each action may be missing. One of the first
  /// two comes, once; the last one after the reward, when the player has closed the popup that tells of it.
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
