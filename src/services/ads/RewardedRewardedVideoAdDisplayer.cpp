/*
 * Runs one request for a rewarded video from the waiting popup to the popup with the result.
 * ViewVideo creates an object for the request, and the video is requested once the waiting popup
 * has opened. The ads manager then calls AdNotShown or AdWasSuccessful on this object, which
 * informs the caller and closes the waiting popup. Shared pointers in the pending callbacks keep
 * the object alive, so the caller doesn't have to store it.
 */
#include "services/ads/RewardedRewardedVideoAdDisplayer.h"

#include "context/DeviceInfo.h"
#include "context/KQAnalyticsOptions.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/threading/Actions.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/StorePopups.h"

namespace {
const Logger logger("RewardedRewardedVideoAdDisplayer");
}

void RewardedRewardedVideoAdDisplayer::ViewVideo(const std::string& entryPointForAnalytics,
                                                 std::vector<RewardGrant> rewards, Action onAdFailed,
                                                 Action onAdRewarded, Action onSuccessPopupClose) {
  // Ends before a request object exists. The ads manager isn't asked in this case, so the failure
  // event is sent here.
  if (!DeviceInfo::HasInternet()) {
    PopupOpenings::Show(PopupOpenings::Make<Popup>("DisconnectPopup"));
    AnalyticsEventService::Send(KQAnalyticsEventOptions::AdFailed,
                                {{BaseAnalytics::Parameters::EntryPoint, entryPointForAnalytics},
                                 {KQAnalyticsParameterOptions::AdError, AdErrorOptions::NoConnectivity}});
    return SafeInvoke(onAdFailed);
  }
  // Must be owned by a shared pointer, because ShowVideo calls shared_from_this.
  const auto self = std::make_shared<RewardedRewardedVideoAdDisplayer>();
  self->_entryPointForAnalytics = entryPointForAnalytics;
  self->_rewards = std::move(rewards);
  self->_onAdFailed = std::move(onAdFailed);
  self->_onAdRewarded = std::move(onAdRewarded);
  self->_onSuccessPopupClose = std::move(onSuccessPopupClose);
  Popup* waiting = StorePopups::GetRewardedVideoProcessingPopup();
  if (!waiting) return self->ShowVideo();
  self->_videoProcessingPopup = waiting;
  // The popup opens again if another one has covered it, but the video must start only once. The delay
  // doesn't belong to the popup, because covering it would cancel the video.
  waiting->OnOpenCompletion.ListenForever(
      Actions::RunOnce<>([self] { KQPopupAccessor::Instance()->Delay([self] { self->ShowVideo(); }, 0.5); }));
  PopupOpenings::Show(waiting);
}

void RewardedRewardedVideoAdDisplayer::ShowVideo() {
  Services::Need<AdsManager>().DisplayRewardedVideoAd(_entryPointForAnalytics, shared_from_this());
}

void RewardedRewardedVideoAdDisplayer::AdNotShown() {
  logger.Debug("Ad Failed called");
  // The action is cleared before it is called, so it can't run a second time, even if it leads
  // back here.
  SafeInvoke(std::exchange(_onAdFailed, nullptr));
  StorePopups::ShowVideoFailedPopup();
  CloseProcessing();
}

void RewardedRewardedVideoAdDisplayer::AdWasSuccessful() {
  logger.Debug("Ad Rewarded called");
  if (auto* told = StorePopups::MakeVideoSuccessPopup(_rewards)) {
    // Attached before the popup is shown. If no success popup could be made, this action isn't
    // called, while onAdRewarded still is.
    if (_onSuccessPopupClose) told->OnCloseCompletion.ListenForever(_onSuccessPopupClose);
    PopupOpenings::Show(told);
  }
  SafeInvoke(std::exchange(_onAdRewarded, nullptr));
  CloseProcessing();
}

void RewardedRewardedVideoAdDisplayer::CloseProcessing() {
  // Drops the action that wasn't used too, so a later result can't call it, and anything it holds
  // is released.
  _onAdFailed = _onAdRewarded = nullptr;
  if (_videoProcessingPopup) _videoProcessingPopup->Close();
}
