#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/core/AnyValue.h"
#include "framework/core/Services.h"
#include "framework/threading/AsyncSeries.h"

class Vantor;

/// Who shows the player how a rewarded video went. Each video ends with one of the first two.
class IRewardedVideoAdDisplay {
 public:
  virtual ~IRewardedVideoAdDisplay() = default;
  virtual void AdNotShown() = 0;
  virtual void AdWasSuccessful() = 0;
  virtual void AdStarted() = 0;
};

/// Shows videos of advertisers: those that the player chose to watch for a reward, and those that messages
/// bring. Buttons that offer a reward go through `RewardedRewardedVideoAdDisplayer`. Main thread only.
class AdsManager : public IAsyncInitializable {
 public:
  using Finished = std::function<void(bool wasSuccessful)>;
  /// A reward that comes so many frames after the video has gone still counts.
  static constexpr int FramesToWaitForReward = 90;

  AdsManager();
  ~AdsManager() override;
  /// Null while there is none.
  static AdsManager* Instance() { return Services::Get<AdsManager>(); }
  void AsyncInitialize(std::function<void()> callback) override;

  /// True when a video has started. The display, which may be null, learns how it ended either way.
  bool DisplayRewardedVideoAd(const std::string& entryPoint,
                              std::shared_ptr<IRewardedVideoAdDisplay> display);
  bool IsVideoAdAvailable() const;
  /// True when a video has started. The action comes once: true after the video, false when there was none.
  bool DisplayNonRewardedInterstitialAd(const std::string& messageId, const std::string& entryPoint,
                                        Finished finished);
  /// The same, with a popup until the video is there.
  void DisplayInterstitialWithLoadingWheel(const std::string& messageId, const std::string& entryPoint,
                                           Finished finished);
  /// A rewarded video is running.
  bool WatchingVideo() const { return _isCurrentlyWatchingVideo; }

  // For support; empty before the start.
  std::string GetVantorVersion() const;
  std::string GetVantorNetworks() const;

 private:
  void InitVantor();
  void HandleAdRewarded();
  void HandleAdDismissed();
  void CompleteRewarded(const std::shared_ptr<IRewardedVideoAdDisplay>& display, AnyValue::Map parameters,
                        const std::string& rewardType);
  void CompleteDismissed(const std::shared_ptr<IRewardedVideoAdDisplay>& display, AnyValue::Map parameters);
  bool FailInterstitial(AnyValue::Map parameters);
  void InterstitialCompleted(bool wasSuccessful);

  std::unique_ptr<Vantor> _vantor;
  // What the running video leads to; each comes once.
  std::function<void()> _onAdDismissed, _onAdRewarded;
  Finished _interstitialFinishedAction;
  bool _adRewardedWasCalled = false;
  bool _isCurrentlyWatchingVideo = false;
};
