/*
 * Registers three popup classes, for level errors, pausing and simple problems, with the given
 * component classes.
 */
#include "ui/UiComponents.h"

#include "engine/core/ComponentClasses.h"
#include "ui/popups/LevelErrorPopup.h"
#include "ui/popups/PauseGamePopup.h"
#include "ui/popups/ProblemOkPopup.h"

void AddUiComponents(ComponentClasses& classes) {
  classes.Add<LevelErrorPopup>();
  classes.Add<PauseGamePopup>();
  classes.Add<ProblemOkPopup>();
}
