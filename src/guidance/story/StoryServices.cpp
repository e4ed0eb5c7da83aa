/*
 * Registers one concrete service under its base type and hands that same instance to the mission
 * lifecycle as a source of active missions.
 */
#include "guidance/story/StoryServices.h"

#include "engine/core/ComponentClasses.h"
#include "framework/core/Services.h"
#include "guidance/missions/MissionLifecycle.h"
#include "guidance/story/DeliveryNarrativeViewManager.h"
#include "guidance/story/KQStoryMissionService.h"

void MakeStoryServices(Services& services, StartSteps&) {
  services.Set<StoryMissionService>(std::make_shared<KQStoryMissionService>());
  // The static lookup finds the service only after the line above has set it.
  Services::Need<MissionLifecycle>().AddActiveMissionProvider(Services::Need<StoryMissionService>());
}

void AddStoryComponents(ComponentClasses& classes) {
  classes.Add<CharacterChatView>();
  classes.Add<DeliveryCharacterChatPageView>();
  classes.Add<DeliveryNarrativeOverlayController>();
  classes.Add<DeliveryNarrativeViewManager>();
}
