#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/rewards/RewardableItemGroupView.h"

void AddRewardViews(ComponentClasses& classes) {
  classes.Add<RewardableItemGroupView>();
  classes.Add<RewardableItemView>();
}
