/*
 * Fills the registry of component classes in one place: first the groups that other parts of the
 * game register through functions of their own, then the single classes that belong to none of
 * these calls.
 */
#include "app/AppComponents.h"

#include "app/level/KQLevelContent.h"
#include "app/level/LevelSceneController.h"
#include "app/scenes/AndroidBackHandler.h"
#include "app/scenes/CorvaneSpineView.h"
#include "app/scenes/GDPRConsentSceneController.h"
#include "app/scenes/KQPersistantBehaviour.h"
#include "app/scenes/SplashSceneController.h"
#include "app/start/GameContext.h"
#include "context/KQTimeUtils.h"
#include "engine/core/ComponentClasses.h"
#include "guidance/story/StoryServices.h"
#include "guidance/tutorials/TutorialServices.h"
#include "level/view/LevelViewComponents.h"
#include "presentation/PresentationComponents.h"
#include "sdk/ads/AdFilm.h"
#include "sdk/billing/BillingWindow.h"
#include "ui/UiComponents.h"

void AddAppComponents(ComponentClasses& classes) {
  AddPresentationComponents(classes);
  AddLevelViewComponents(classes);
  AddStoryComponents(classes);
  AddTutorialComponents(classes);
  AddUiComponents(classes);
  // A new component class needs a line here or in one of the groups above; otherwise this function
  // leaves it unknown to the registry, and templates can't use it.
  classes.Add<AdFilm>();
  classes.Add<BillingWindow>();
  classes.Add<AndroidBackHandler>();
  classes.Add<ApplicationContextLoader>();
  classes.Add<ClockAdjuster>();
  classes.Add<CorvaneSpineView>();
  classes.Add<GDPRConsentSceneController>();
  classes.Add<KQLevelContent>();
  classes.Add<KQPersistantBehaviour>();
  classes.Add<LevelSceneController>();
  classes.Add<SplashSceneController>();
}
