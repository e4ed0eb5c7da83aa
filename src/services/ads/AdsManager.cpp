/*
 * Starts the ad library, shows its videos and turns its events into one result for the caller. A
 * request first asks the library to display a video; if that works, Begin stores the callbacks as
 * the current video and mutes the game. Library events are moved to the main thread, where a
 * reward calls the reward callback at once, and a dismissal waits some frames before End reports
 * the final state. The sound returns with that report. Without a started library, requests fail
 * through the same callbacks, so callers need no special case.
 */
#include "services/ads/AdsManager.h"

#include "context/ApplicationContext.h"
#include "context/Debugging.h"
#include "context/KQAnalyticsOptions.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/threading/Actions.h"
#include "framework/threading/TaskQueue.h"
#include "framework/threading/ThreadUtil.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/StorePopups.h"
#include "services/ads/Vantor.h"

namespace {

const Logger logger("AdsManager");

using Events = KQAnalyticsEventOptions;
using Parameters = KQAnalyticsParameterOptions;
using Base = BaseAnalytics::Parameters;
using EntryPoints = V4VCEntryPointOptions;

// The parameters are taken by value, so the extra entry doesn't appear in the caller's later
// events. Without a key, the value is ignored.
void Send(const char* event, AnalyticsParameters parameters, const char* key = nullptr,
          const AnyValue& value = {}) {
  if (key) parameters.Set(key, value);
  AnalyticsEventService::Send(event, parameters);
}

std::string FindRewardType(const std::string& entryPoint) {
  if (entryPoint == EntryPoints::GateSkip) return V4VCRewardOptions::GateSkip;
  return entryPoint == EntryPoints::OutOfLivesPopup ? V4VCRewardOptions::Lives : "";
}

}  // namespace

// Constructor and destructor are defined here because the header only declares Vantor, and
// destroying the unique_ptr needs the complete type.
AdsManager::AdsManager() = default;
AdsManager::~AdsManager() = default;

// The callback runs even if the library is disabled, so the start of the game can continue. It
// doesn't wait until a video is available.
void AdsManager::AsyncInitialize(std::function<void()> callback) {
  if (!KQConstants::Debugging::IsUsingPersistantOption(KQConstants::Debugging::DisableVantor)) InitVantor();
  SafeInvoke(callback);
}

void AdsManager::InitVantor() {
  const std::string paramsName = "AndroidQuillbay";
  auto vantor = std::make_unique<Vantor>();
  // The library sends its events on its own thread, so they are passed to the main thread.
  const auto handOver = [](const char* name, void (AdsManager::*handle)()) {
    return [=] {
      logger.Debug("{} adding task to main thread", name);
      TaskQueue::AddTask([handle] { (Services::Need<AdsManager>().*handle)(); });
    };
  };
  // The listeners are added before Start, so that events sent during the start aren't missed.
  vantor->adRewarded.ListenForever(handOver("HandleAdRewarded", &AdsManager::HandleAdRewarded));
  vantor->adDismissed.ListenForever(handOver("HandleAdDismissed", &AdsManager::HandleAdDismissed));
  vantor->adParamsReady.ListenForever([] { logger.Info("AdParams are Ready"); });
  vantor->Start(paramsName, VantorPlatforms::Android);
  _vantor = std::move(vantor);
  logger.Info("Vantor started: {}", paramsName);
}

void AdsManager::HandleAdRewarded() {
  logger.Debug("onAdRewarded is being invoked");
  // Ignores rewards for interstitials, which have no reward callback, as well as repeated rewards
  // and those that come after End.
  if (!_video || !_video->OnAdRewarded) return;
  _video->WasRewarded = true;
  // The callback is removed before it is called, so a second reward event can't grant the reward
  // again.
  std::exchange(_video->OnAdRewarded, nullptr)();
}

void AdsManager::HandleAdDismissed() {
  // A reward may arrive after the dismissal, so the result waits 90 frames, about 1.5 seconds at
  // 60 frames per second. The task keeps its own pointer to this video; reading _video later could
  // end a newer one instead.
  if (_video) ThreadUtil::WaitForCount(FramesToWaitForReward, [video = _video] { End(*video); });
}

void AdsManager::Begin(Video video) {
  // The previous video must end before the sound is muted, because its dismissal callback turns
  // the sound on again.
  if (_video) End(*_video);
  _video = std::make_shared<Video>(std::move(video));
  BaseAudioManager::MuteAnyGameSoundForVideoAdDisplay();
}

// Can run twice for the same video, once when the next one begins and once after the wait for a
// late reward. The first run takes the callback out, so the second has nothing left to report.
void AdsManager::End(Video& video) {
  logger.Debug("onAdDismissed is being invoked");
  // The result is reported now, so a later reward for this video no longer counts.
  video.OnAdRewarded = nullptr;
  SafeInvoke(std::exchange(video.OnAdDismissed, nullptr), video.WasRewarded);
}

bool AdsManager::IsVideoAdAvailable() const {
  return _vantor && (*_vantor)->isRewardedAdAvailable();
}

bool AdsManager::DisplayRewardedVideoAd(const std::string& entryPoint,
                                        std::shared_ptr<IRewardedVideoAdDisplay> display) {
  const AnalyticsParameters parameters = {{Base::EntryPoint, entryPoint}};
  // Sent before the availability check, so the event counts clicks and not started videos.
  Send(Events::V4VCClicked, parameters);
  if (!IsVideoAdAvailable()) {
    logger.Warn("Video not available");
    Send(Events::AdFailed, parameters, Parameters::AdError, AdErrorOptions::NoVideoAvailable);
    if (display) display->AdNotShown();
    return false;
  }

  // The library can still refuse a video that it has just reported as available, so this result is
  // checked too. A refusal leaves the current video untouched.
  if (!(*_vantor)->displayRewardedAd()) {
    logger.Warn("Failed to show video");
    if (display) display->AdNotShown();
    Send(Events::AdFailed, parameters, Parameters::AdError, AdErrorOptions::VantorFailure);
    return false;
  }
  logger.Debug("Attempting to show video ad");
  const std::string rewardType = FindRewardType(entryPoint);
  Video video;
  // The callbacks hold the display's shared pointer, which keeps it alive until the result is
  // delivered.
  video.OnAdRewarded = [=, this] { CompleteRewarded(display, parameters, rewardType); };
  video.OnAdDismissed = [=, this](bool wasRewarded) { CompleteDismissed(display, parameters, wasRewarded); };
  Begin(std::move(video));
  // Set after Begin, because ending a previous rewarded video in there resets the flag to false.
  _isCurrentlyWatchingVideo = true;
  if (display) display->AdStarted();
  Send(Events::AdStarted, parameters, Parameters::RewardType, rewardType);
  return true;
}

void AdsManager::CompleteRewarded(const std::shared_ptr<IRewardedVideoAdDisplay>& display,
                                  AnalyticsParameters parameters, const std::string& rewardType) {
  _isCurrentlyWatchingVideo = false;
  // The display is informed and the video marked as watched before the save, so that the saved
  // state includes both. The sound stays muted, because the video may still be on screen.
  if (display) display->AdWasSuccessful();
  Services::Need<KQRewardablesManager>().VideoAds.MarkVideoAsWatched();
  // Saved immediately, so that the reward isn't lost if the game ends.
  Services::Need<IPlayerSaving>().SaveNow();
  parameters.Set(Parameters::RewardType, rewardType);
  Send(Events::V4VCRewarded, parameters, Base::Quantity, 1);
  logger.Debug("OnAdRewarded Called");
}

void AdsManager::CompleteDismissed(const std::shared_ptr<IRewardedVideoAdDisplay>& display,
                                   AnalyticsParameters parameters, bool wasRewarded) {
  logger.Debug("OnAdDismissed Called");
  _isCurrentlyWatchingVideo = false;
  BaseAudioManager::UnMuteAnyGameSoundForVideoAdDisplay();
  // This also runs after a rewarded video, when the display already has its result. Calling
  // AdNotShown then would give it a second one.
  if (!wasRewarded && display) display->AdNotShown();
  Send(Events::AdCompleted, parameters, Parameters::AdError,
       wasRewarded ? AdErrorOptions::None : AdErrorOptions::UserCancelOrOtherFailure);
}

bool AdsManager::DisplayNonRewardedInterstitialAd(const std::string& messageId, const std::string& entryPoint,
                                                  Finished finished) {
  AnalyticsParameters parameters = {{Base::EntryPoint, entryPoint}};
  if (entryPoint == LiveOpsMessageEntryPointOptions::MessageInterstitial && !messageId.empty()) {
    parameters.Set(Parameters::MessageId, messageId);
  }
  if (!_vantor || !(*_vantor)->displayAd()) {
    logger.Warn("{}", _vantor ? "Failed to show interstitial" : "Vantor was null");
    SafeInvoke(finished, false);
    Send(Events::AdFailed, parameters, Parameters::AdError, AdErrorOptions::AdInterstitialFailure);
    return false;
  }
  logger.Debug("Attempting to show interstitial ad");
  Video video;
  // No reward callback is set, so reward events are ignored and the argument isn't needed. A
  // dismissed interstitial counts as successful, and the sound is back before finished runs.
  video.OnAdDismissed = [=](bool) {
    logger.Debug("On Interstitial Ad Dismissed Called");
    BaseAudioManager::UnMuteAnyGameSoundForVideoAdDisplay();
    Send(Events::AdCompleted, parameters, Parameters::AdError, AdErrorOptions::None);
    SafeInvoke(finished, true);
  };
  Begin(std::move(video));
  Send(Events::AdStarted, parameters);
  return true;
}

void AdsManager::DisplayInterstitialWithLoadingWheel(const std::string& messageId,
                                                     const std::string& entryPoint, Finished finished) {
  const Handle<Popup> waiting = StorePopups::GetInterstitialVideoProcessingPopup();
  // Without a popup there is no opening to wait for, so the video is requested directly.
  if (!waiting) {
    DisplayNonRewardedInterstitialAd(messageId, entryPoint, std::move(finished));
    return;
  }
  const auto show = [=] {
    Services::Need<AdsManager>().DisplayNonRewardedInterstitialAd(messageId, entryPoint,
                                                                  [=](bool wasSuccessful) {
                                                                    // The popup may be gone by the time the video ends,
                                                                    // so it is checked again. It is closed before
                                                                    // finished runs, so the caller can open its own
                                                                    // popup.
                                                                    if (waiting) waiting->Close();
                                                                    SafeInvoke(finished, wasSuccessful);
                                                                  });
  };
  // The popup opens again if another one has covered it, but the video must start only once.
  waiting->OnOpenCompletion.ListenForever(
      Actions::RunOnce<>([show] { KQPopupAccessor::Instance()->Delay(show, 0.1); }));
  PopupOpenings::Show(waiting.Get());
}

std::string AdsManager::GetVantorVersion() const {
  return _vantor ? (*_vantor)->getVersion() : "";
}

std::string AdsManager::GetVantorNetworks() const {
  return _vantor ? (*_vantor)->getLastAdNets() : "";
}
