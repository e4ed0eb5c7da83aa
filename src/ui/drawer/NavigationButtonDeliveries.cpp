#include "ui/drawer/NavigationButtonDeliveries.h"

#include "framework/core/Services.h"
#include "guidance/story/StoryMissionService.h"

bool NavigationButtonDeliveries::ShouldDisplay() const {
  StoryMissionService& deliveries = Services::Need<StoryMissionService>();
  deliveries.TryToUnlockSystem();
  return deliveries.IsSystemAvailable();
}

void NavigationButtonDeliveries::RefreshNotification() {
  if (RedNotification) {
    RedNotification->SetActive(Services::Need<StoryMissionService>().DoesStoryRequirePlayerNotification());
  }
}
