#include "ui/UiComponents.h"

#include "engine/core/ComponentClasses.h"
#include "ui/popups/PauseGamePopup.h"

void AddUiComponents(ComponentClasses& classes) {
  classes.Add<PauseGamePopup>();
}
