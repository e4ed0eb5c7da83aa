/*
 * Adds the reward views to the given component classes, including both the plain group and its
 * tooltip variant.
 */
#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/rewards/AchievableRewardAnimatedView.h"
#include "ui/rewards/ToolTipRewardableItemGroupView.h"

void AddRewardViews(ComponentClasses& classes) {
  classes.Add<AchievableRewardAnimatedView>();
  classes.Add<RewardableItemGroupView>();
  classes.Add<RewardableItemView>();
  classes.Add<ToolTipRewardableItemGroupView>();
}
