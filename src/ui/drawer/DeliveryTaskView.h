/*
 * Describes a task row whose appearance is set from outside through one of three Refresh methods.
 * The row stores no task, so its owner must call one of them whenever the progress changes.
 */
#pragma once

#include "ui/rewards/AchievableRewardAnimatedView.h"

/// A task of the player's delivery.
class DeliveryTaskView : public Component {
 public:
  static constexpr const char* ClassName = "DeliveryTaskView";
  Handle<AchievableRewardAnimatedView> RewardAnimatedView;
  Handle<EngineObject> ActiveBackground, ActiveEdge, CompletedBackground;
  /// Its width shows the progress. The template contains the full width.
  Handle<RectTransform> ProgressBar;
  Handle<Label> ProgressBarText;
  Color InActiveTextColor{0.5f, 0.5f, 0.5f, 1};
  Color ActiveTextColor{1, 1, 1, 1};
  Color CompletedTextColor{0, 0, 1, 1};

  void Describe(Fields& fields) override;
  void RefreshLockedView(const std::vector<RewardGrant>& rewards);
  void RefreshInProgressView(const std::vector<RewardGrant>& rewards, int current, int required);
  void RefreshCompletedView(const std::vector<RewardGrant>& rewards);

 private:
  // Chosen by the Refresh methods and passed to Show, but not stored.
  enum class State { Locked, Active, Completed };
  void Show(State state, const std::vector<RewardGrant>& rewards, float progress, const std::string& text,
            Color color);

  // Full width of the progress bar, empty until the first call of Show.
  std::optional<float> _progressSize;
};
