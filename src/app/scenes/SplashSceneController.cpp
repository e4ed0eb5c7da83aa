#include "app/scenes/SplashSceneController.h"

#include "context/ApplicationContext.h"
#include "context/KQConstants.h"
#include "meta/progress/LevelProgressUpdater.h"
#include "presentation/scenes/BaseSceneTransitionController.h"

void SplashSceneController::OnCreate() {
  SceneBeganLoading();
  KQSceneController::OnCreate();
}

void SplashSceneController::OnFirstFrame() {
  KQSceneController::OnFirstFrame();
  KQConstants::ClearReplayLevelSessionProfile();
  StartRoutine(WaitForTheGame());
}

Routine SplashSceneController::WaitForTheGame() {
  while (!ApplicationContext::IsGameReady()) co_await Seconds(0.01);
  SceneEndedLoading();
  BaseSceneTransitionController::SceneHasLoaded(KQConstants::SplashSceneName);
  if (LevelProgressUpdater::SelectNextLevel(nullptr)) {
    // The view shows what this scene shows: there is nothing to fade.
    BaseSceneTransitionController::TransitionToScene(KQConstants::LevelSceneName, true);
  }
}
