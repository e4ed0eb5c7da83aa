/*
 * Registers the components of the level popups, including the views for leftover goals and mission
 * badges, with the class collection passed in by the caller.
 */
#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/popups/level/LoseMissionsProgressConfirmationPopup.h"
#include "ui/popups/level/OutOfMovesPopup.h"
#include "ui/popups/level/PauseGamePopup.h"
#include "ui/popups/level/WarnLoseAllProgressPopup.h"

void AddLevelPopups(ComponentClasses& classes) {
  classes.Add<LeftoverView>();
  classes.Add<LoseMissionsProgressConfirmationPopup>();
  classes.Add<MissionBadgesLayoutView>();
  classes.Add<OutOfMovesPopup>();
  classes.Add<PauseGamePopup>();
  classes.Add<WarnLoseAllProgressPopup>();
}
