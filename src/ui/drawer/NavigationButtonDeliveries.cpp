#include "ui/drawer/NavigationButtonDeliveries.h"

#include "framework/core/Services.h"
#include "guidance/story/StoryMissionService.h"

bool NavigationButtonDeliveries::ShouldDisplay() const {
  StoryMissionService& deliveries = Services::Need<StoryMissionService>();
  deliveries.TryToUnlockSystem();
  return deliveries.IsSystemAvailable();
}

void NavigationButtonDeliveries::RefreshNotification() {
  if (!RedNotification) return;
  StoryMissionService& deliveries = Services::Need<StoryMissionService>();
  // A task can also be completed on the map, for example by collecting coins.
  RedNotification->SetActive(deliveries.DoesStoryRequirePlayerNotification() || deliveries.IsRewardWaiting());
}
