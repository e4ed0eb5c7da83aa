#include "ui/drawer/NavigationButtonDeliveries.h"

#include "guidance/story/StoryMissionService.h"

bool NavigationButtonDeliveries::ShouldDisplay() const {
  StoryMissionService* deliveries = StoryMissionService::Instance();
  if (!deliveries) return false;
  deliveries->TryToUnlockSystem();
  return deliveries->IsSystemAvailable();
}

void NavigationButtonDeliveries::RefreshNotification() {
  StoryMissionService* deliveries = StoryMissionService::Instance();
  if (RedNotification) {
    RedNotification->SetActive(deliveries && deliveries->DoesStoryRequirePlayerNotification());
  }
}
