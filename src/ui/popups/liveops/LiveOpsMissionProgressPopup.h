#pragma once

#include "engine/animation/Curve.h"
#include "ui/popups/liveops/LiveOpsSimplePopup.h"

class AchievableRewardAnimatedView;
struct MissionEventTier;

/// How far the player is with an event's mission. When a reward has been reached, the bar grows up to it and
/// the event's prompt that gives it opens over this one; back here, the next one follows.
class LiveOpsMissionProgressPopup : public LiveOpsArtworkPopup {
 public:
  static constexpr const char* ClassName = "LiveOpsMissionProgressPopup";
  std::shared_ptr<ObjectTemplate> ExampleTier;
  float TimeBeforeProgBarAnimStarts = 1, TotalTimeProgBarAnim = 0.85f, RewardPulseAnimTime = 3;
  Curve ProgressBarAnimationCurve;
  Handle<UiImage> ProgressBar;
  /// As long as the bar.
  Handle<EngineObject> RewardsContainer;
  /// For developers: makes the next reward reached.
  Handle<Button> DebugButton;

  void Describe(Fields& fields) override;
  bool Populate(const LiveOpsEventTracker& tracker, const std::shared_ptr<LiveOpsPrompt>& prompt) override;
  void Close() override;

 protected:
  void OnEnable() override;
  void OnDestroy() override;

 private:
  void BuildTiers(const std::vector<MissionEventTier>& tiers, bool areScaled);
  void ShowButtons(bool areShown);
  void SetBlocking(bool isBlocking);
  /// The player sees the reward that was reached, and then gets it.
  Routine ShowReward(size_t tier, float from, float to, std::string promptId);
  void ReachNextTier();

  /// In the order of the tiers.
  std::vector<Handle<AchievableRewardAnimatedView>> _markers;
  bool _didPopulate = false, _shouldDisplayCloseButton = false, _isBlocking = false;
};
