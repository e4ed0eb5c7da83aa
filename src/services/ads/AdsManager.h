#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/core/AnyValue.h"
#include "framework/core/Services.h"
#include "framework/threading/AsyncSeries.h"

class Vantor;

/// Receives the result of a request for a rewarded video: exactly one call of AdNotShown or AdWasSuccessful.
class IRewardedVideoAdDisplay {
 public:
  virtual ~IRewardedVideoAdDisplay() = default;
  virtual void AdNotShown() = 0;
  virtual void AdWasSuccessful() = 0;
  virtual void AdStarted() = 0;
};

/// Shows rewarded videos and interstitials. Buttons that offer a reward use
/// `RewardedRewardedVideoAdDisplayer`. Main thread only.
class AdsManager : public IAsyncInitializable {
 public:
  using Finished = std::function<void(bool wasSuccessful)>;
  /// Number of frames after the end of a video in which a late reward still counts.
  static constexpr int FramesToWaitForReward = 90;

  AdsManager();
  ~AdsManager() override;
  /// Returns null if it doesn't exist.
  static AdsManager* Instance() { return Services::Get<AdsManager>(); }
  void AsyncInitialize(std::function<void()> callback) override;

  /// Returns true if a video was started. display receives the result in both cases; it may be null.
  bool DisplayRewardedVideoAd(const std::string& entryPoint,
                              std::shared_ptr<IRewardedVideoAdDisplay> display);
  bool IsVideoAdAvailable() const;
  /// Returns true if a video was started. The callback is called once: with true after the video, or with
  /// false if there was none.
  bool DisplayNonRewardedInterstitialAd(const std::string& messageId, const std::string& entryPoint,
                                        Finished finished);
  /// Like `DisplayNonRewardedInterstitialAd`, with a popup that stays open until the result is known.
  void DisplayInterstitialWithLoadingWheel(const std::string& messageId, const std::string& entryPoint,
                                           Finished finished);
  /// A rewarded video was started, and its result isn't known yet.
  bool WatchingVideo() const { return _isCurrentlyWatchingVideo; }

  // Information for support requests. Empty until the ad library has started.
  std::string GetVantorVersion() const;
  std::string GetVantorNetworks() const;

 private:
  /// Callbacks of a running video, each called at most once.
  struct Video {
    std::function<void()> OnAdRewarded;
    std::function<void(bool wasRewarded)> OnAdDismissed;
    bool WasRewarded = false;
  };

  void InitVantor();
  void HandleAdRewarded();
  void HandleAdDismissed();
  /// Call it after the library has started a video. Ends the previous one, if it is still waiting.
  void Begin(Video video);
  static void End(Video& video);
  void CompleteRewarded(const std::shared_ptr<IRewardedVideoAdDisplay>& display, AnyValue::Map parameters,
                        const std::string& rewardType);
  void CompleteDismissed(const std::shared_ptr<IRewardedVideoAdDisplay>& display, AnyValue::Map parameters,
                         bool wasRewarded);

  std::unique_ptr<Vantor> _vantor;
  /// The latest video, which receives the library's events. Null before the first one.
  std::shared_ptr<Video> _video;
  bool _isCurrentlyWatchingVideo = false;
};
