/*
 * Registers the two reward popups, and the box view they share, with the component classes passed
 * in.
 */
#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/popups/rewards/DiamondBoxAndFragmentPopup.h"
#include "ui/popups/rewards/MysteryBoxOpenPopup.h"

void AddRewardPopups(ComponentClasses& classes) {
  classes.Add<DiamondBoxAndFragmentPopup>();
  classes.Add<MysteryBoxOpenPopup>();
  classes.Add<MysteryBoxView>();
}
