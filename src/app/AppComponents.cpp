#include "app/AppComponents.h"

#include "app/debug/LazyAiPlayer.h"
#include "app/level/KQLevelContent.h"
#include "app/level/LevelSceneController.h"
#include "app/scenes/AndroidBackHandler.h"
#include "app/scenes/CorvaneSpineView.h"
#include "app/scenes/KQPersistantBehaviour.h"
#include "app/scenes/SplashSceneController.h"
#include "app/start/GameContext.h"
#include "context/KQTimeUtils.h"
#include "engine/core/ComponentClasses.h"
#include "level/view/LevelViewComponents.h"
#include "presentation/PresentationComponents.h"
#include "ui/UiComponents.h"

void AddAppComponents(ComponentClasses& classes) {
  AddPresentationComponents(classes);
  AddLevelViewComponents(classes);
  AddUiComponents(classes);
  classes.Add<AndroidBackHandler>();
  classes.Add<ApplicationContextLoader>();
  classes.Add<ClockAdjuster>();
  classes.Add<CorvaneSpineView>();
  classes.Add<KQLevelContent>();
  classes.Add<KQPersistantBehaviour>();
  classes.Add<LazyAiPlayer>();
  classes.Add<LevelSceneController>();
  classes.Add<SplashSceneController>();
}
