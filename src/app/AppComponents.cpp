#include "app/AppComponents.h"

#include "app/constants/KQTimeUtils.h"
#include "app/context/ApplicationContext.h"
#include "app/scenes/AndroidBackHandler.h"
#include "app/scenes/KQPersistantBehaviour.h"
#include "app/scenes/SplashSceneController.h"
#include "engine/core/ComponentClasses.h"
#include "presentation/PresentationComponents.h"

void AddAppComponents(ComponentClasses& classes) {
  AddPresentationComponents(classes);
  classes.Add<AndroidBackHandler>();
  classes.Add<ApplicationContextLoader>();
  classes.Add<ClockAdjuster>();
  classes.Add<KQPersistantBehaviour>();
  classes.Add<SplashSceneController>();
}
