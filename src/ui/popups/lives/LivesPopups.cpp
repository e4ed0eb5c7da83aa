/*
 * Registers the heart and the row of hearts as component classes.
 */
#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/popups/lives/HeartDisplayPopupComponentView.h"

void AddLivesPopups(ComponentClasses& classes) {
  classes.Add<AnimatedHeartView>();
  classes.Add<HeartDisplayPopupComponentView>();
}
