/*
 * Passes the road's popups and the views they contain to the given ComponentClasses, one Add for
 * each type, and keeps no state of its own, so a type left out of this list isn't added here.
 */
#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/popups/road/BoosterPurchasePopup.h"
#include "ui/popups/road/BoosterWheelPopupComponentView.h"
#include "ui/popups/road/EnterLevelPopup.h"
#include "ui/popups/road/LostALifePopup.h"
#include "ui/popups/road/OutOfLivesPopup.h"
#include "ui/popups/road/StarsAchievedPopupComponentView.h"
#include "ui/popups/road/YouWinPopup.h"

void AddRoadPopups(ComponentClasses& classes) {
  classes.Add<BoosterAddPopupButton>();
  classes.Add<BoosterPurchasePopup>();
  classes.Add<BoosterWheelPopupComponentView>();
  classes.Add<EnterLevelPopup>();
  classes.Add<LostALifePopup>();
  classes.Add<OutOfLivesPopup>();
  classes.Add<StarsAchievedPopupComponentView>();
  classes.Add<YouWinPopup>();
}
