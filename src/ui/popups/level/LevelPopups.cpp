#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/popups/level/PauseGamePopup.h"

void AddLevelPopups(ComponentClasses& classes) {
  classes.Add<PauseGamePopup>();
}
