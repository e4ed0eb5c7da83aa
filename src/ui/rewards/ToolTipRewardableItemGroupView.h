#pragma once

#include "ui/rewards/RewardableItemGroupView.h"

class ClickyButton;
class ToolTip;

/// Rewards with a tooltip that lists them.
class ToolTipRewardableItemGroupView : public RewardableItemGroupView {
 public:
  static constexpr const char* ClassName = "ToolTipRewardableItemGroupView";
  Handle<::ToolTip> ToolTip;
  Handle<ClickyButton> Button;
  /// The part that grows if the rewards are to look larger. Doesn't contain the tooltip.
  Handle<EngineObject> ContainerToScale;

  void Describe(Fields& fields) override;
  void Populate(std::vector<RewardGrant> rewards, bool displayImmediately, bool shouldSplitMultiple) override;
  void EnableToolTip();
  void DisableToolTip() { _clicked.Reset(); }

 private:
  std::string _itemString;
  Subscription _clicked;
};
