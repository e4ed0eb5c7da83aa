/*
 * Sets up the tutorial module in two separate parts: one creates the service and adds it to the
 * start steps, the other registers the component classes.
 */
#include "guidance/tutorials/TutorialServices.h"

#include "context/StartSteps.h"
#include "engine/core/ComponentClasses.h"
#include "framework/core/Services.h"
#include "guidance/tutorials/EmphasisPositionController.h"
#include "guidance/tutorials/TutorialDirectivePopup.h"
#include "guidance/tutorials/TutorialManagerService.h"
#include "guidance/tutorials/TutorialViewManager.h"

void MakeTutorialServices(Services& services, StartSteps& steps) {
  auto& tutorials = services.Set(std::make_shared<TutorialManagerService>());
  // Uses the reference returned by `Set`, so the service has to be stored first.
  steps.Add("TutorialManager", tutorials);
}

void AddTutorialComponents(ComponentClasses& classes) {
  classes.Add<AnimatedTutorialPointer>();
  classes.Add<EmphasisPositionController>();
  classes.Add<TutorialDirectivePopup>();
  classes.Add<TutorialOverlayController>();
  classes.Add<TutorialViewManager>();
}
