#include "presentation/PresentationComponents.h"

#include "engine/core/ComponentClasses.h"
#include "presentation/scenes/BaseSceneTransitionController.h"

void AddPresentationComponents(ComponentClasses& classes) {
  classes.Add<SceneTransitionController>();
  classes.Add<StatusWheelIndicator>();
  classes.Add<TransitionView>();
}
