/*
 * Registers the component classes of the gate and shop popups.
 */
#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/popups/gates/EnterGatePopup.h"
#include "ui/popups/gates/EnterShopPopup.h"
#include "ui/popups/gates/GateSkipPopup.h"
#include "ui/popups/gates/LostALifeInAShopPopup.h"
#include "ui/popups/gates/ShopLockedPopup.h"
#include "ui/popups/gates/ShopProgressBarPopupComponentView.h"
#include "ui/popups/gates/ShopWhatsNewPopup.h"
#include "ui/popups/gates/YouWinShopLevelPopup.h"

// Covers whole popups as well as the views placed inside them, such as GateTruckView. Each class
// is added once, in alphabetical order.
void AddGatePopups(ComponentClasses& classes) {
  classes.Add<EnterGatePopup>();
  classes.Add<EnterShopPopup>();
  classes.Add<GateLevelSelectView>();
  classes.Add<GateSkipPopup>();
  classes.Add<GateTruckView>();
  classes.Add<LostALifeInAShopPopup>();
  classes.Add<ShopLockedPopup>();
  classes.Add<ShopProgressBarPopupComponentView>();
  classes.Add<ShopWhatsNewPopup>();
  classes.Add<YouWinShopLevelPopup>();
}
