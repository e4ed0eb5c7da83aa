#pragma once

#include "ui/rewards/ToolTipRewardableItemGroupView.h"

/// A reward that lights up when it is reached. Its users fill the label and the rewards.
class AchievableRewardAnimatedView : public Component {
 public:
  static constexpr const char* ClassName = "AchievableRewardAnimatedView";
  Handle<Label> AmountLbl;
  Handle<ToolTipRewardableItemGroupView> Rewards;
  Handle<::Animator> Animator;
  // Names of the animator's states.
  std::string StaringIdle = "ANIM_LiveOpsProgressBar_Reward_Idle_VFXOff";
  std::string ActivateAnimationName = "ANIM_LiveOpsProgressBar_Reward_Activate";
  std::string EndingIdle = "ANIM_LiveOpsProgressBar_Reward_Idle_VFXOn";

  void Describe(Fields& fields) override;
  void SetToUnRewardedIdle() { Play(StaringIdle); }
  void PlayActivateReward() { Play(ActivateAnimationName); }
  void SetToRewardIdleAnimation() { Play(EndingIdle); }

 private:
  void Play(const std::string& state) {
    if (Animator && !state.empty()) Animator->Play(state);
  }
};
