#include "app/scenes/KQAndroidBackResponder.h"

#include "presentation/scenes/BaseSceneTransitionController.h"

bool KQAndroidBackResponder::RespondToBackButton() {
  return true;
}

bool KQAndroidBackResponder::ShouldDisableBackFunctionality() {
  return BaseSceneTransitionController::IsUiBlocked() || BaseSceneTransitionController::IsTransitioning();
}
