#pragma once

#include "engine/animation/Curve.h"
#include "ui/popups/liveops/LiveOpsSimplePopup.h"

class AchievableRewardAnimatedView;
class MissionProgressLiveOpsPrompt;
struct MissionEventTier;

/// Progress in an event's mission. For each newly reached reward, animates the bar and then opens the event's
/// reward prompt.
class LiveOpsMissionProgressPopup : public LiveOpsArtworkPopup {
 public:
  static constexpr const char* ClassName = "LiveOpsMissionProgressPopup";
  std::shared_ptr<ObjectTemplate> ExampleTier;
  float TimeBeforeProgBarAnimStarts = 1, TotalTimeProgBarAnim = 0.85f, RewardPulseAnimTime = 3;
  Curve ProgressBarAnimationCurve;
  Handle<UiImage> ProgressBar;
  /// Parent of the reward markers. Must be as wide as the progress bar, since its width determines their
  /// positions.
  Handle<EngineObject> RewardsContainer;
  /// For debugging: reaches the next reward.
  Handle<Button> DebugButton;

  void Describe(Fields& fields) override;
  bool Populate(const LiveOpsEventTracker& tracker, const std::shared_ptr<LiveOpsPrompt>& prompt) override;
  void Close() override;
  /// Reaching a reward can't be interrupted: the event would open this popup again.
  bool AllowsBackKey() const override { return _areButtonsShown && LiveOpsArtworkPopup::AllowsBackKey(); }

 protected:
  void OnEnable() override;
  void OnDestroy() override;

 private:
  void BuildTiers(const std::vector<MissionEventTier>& tiers, const MissionProgressLiveOpsPrompt& prompt);
  void ShowButtons(bool areShown);
  void SetBlocking(bool isBlocking);
  /// Animates the bar up to this reward and then opens the reward's message.
  Routine ShowReward(size_t tier, float from, float to, std::string promptId);
  void ReachNextTier();

  /// In the order of the tiers.
  std::vector<Handle<AchievableRewardAnimatedView>> _markers;
  bool _didPopulate = false, _shouldDisplayCloseButton = false, _areButtonsShown = true, _isBlocking = false;
};
