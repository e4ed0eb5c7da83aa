/*
 * Adds a tooltip to the reward group. Populate turns the rewards into one description per line,
 * connects the button and leaves the views to the base class.
 */
#include "ui/rewards/ToolTipRewardableItemGroupView.h"

#include "engine/resources/ObjectLink.h"
#include "presentation/controls/ClickyButton.h"
#include "presentation/views/ToolTip.h"

void ToolTipRewardableItemGroupView::Describe(Fields& fields) {
  RewardableItemGroupView::Describe(fields);
  fields("ToolTip", ToolTip);
  fields("Button", Button);
  fields("ContainerToScale", ContainerToScale);
}

void ToolTipRewardableItemGroupView::Populate(std::vector<RewardGrant> rewards, bool displayImmediately,
                                              bool shouldSplitMultiple) {
  _itemString.clear();
  for (const RewardGrant& reward : rewards) {
    const std::string line = RewardableItemView::GetDescription(reward.Id, reward.Amount, true);
    // The line break goes in front of every line but the first, so the text has none at its end.
    if (!line.empty()) _itemString += (_itemString.empty() ? "" : "\n") + line;
  }
  EnableToolTip();
  // Has to come last, because the rewards are moved away here.
  RewardableItemGroupView::Populate(std::move(rewards), displayImmediately, shouldSplitMultiple);
}

void ToolTipRewardableItemGroupView::EnableToolTip() {
  if (_itemString.empty() || !Button) return;
  _clicked = Button->Clicked.Listen([this] {
    // Reads _itemString at the time of the click, so the tooltip shows the latest rewards.
    if (ToolTip) ToolTip->DisplayTriggered(_itemString);
  });
}
