#include "ui/drawer/NavigationButtonDeliveries.h"

#include "framework/core/Services.h"
#include "guidance/story/StoryMissionService.h"

bool NavigationButtonDeliveries::ShouldDisplay() const {
  StoryMissionService* deliveries = Services::Get<StoryMissionService>();
  if (!deliveries) return false;
  deliveries->TryToUnlockSystem();
  return deliveries->IsSystemAvailable();
}

void NavigationButtonDeliveries::RefreshNotification() {
  StoryMissionService* deliveries = Services::Get<StoryMissionService>();
  if (RedNotification) {
    RedNotification->SetActive(deliveries && deliveries->DoesStoryRequirePlayerNotification());
  }
}
