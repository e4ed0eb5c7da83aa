#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/popups/general/LevelErrorPopup.h"
#include "ui/popups/general/ProblemOkPopup.h"

void AddGeneralPopups(ComponentClasses& classes) {
  classes.Add<LevelErrorPopup>();
  classes.Add<ProblemOkPopup>();
}
