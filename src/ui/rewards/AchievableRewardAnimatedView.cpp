/*
 * Binds the view's parts and its three animator state names, so the names' defaults can be
 * replaced from outside.
 */
#include "ui/rewards/AchievableRewardAnimatedView.h"

#include "engine/resources/ObjectLink.h"

void AchievableRewardAnimatedView::Describe(Fields& fields) {
  fields("AmountLbl", AmountLbl);
  fields("Rewards", Rewards);
  fields("Animator", Animator);
  fields("StaringIdle", StaringIdle);
  fields("ActivateAnimationName", ActivateAnimationName);
  fields("EndingIdle", EndingIdle);
}
