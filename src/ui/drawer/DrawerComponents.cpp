/*
 * Registers the component classes of the drawer, from the drawer itself to its windows, navigation
 * buttons and list cells. AddUiComponents calls this function along with those of the other areas.
 */
#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/drawer/DeliveriesNavigatorWindow.h"
#include "ui/drawer/DrawerView.h"
#include "ui/drawer/HelpSettings.h"
#include "ui/drawer/InboxNavigatorWindow.h"
#include "ui/drawer/InventoryBoosterArea.h"
#include "ui/drawer/InventoryWindow.h"
#include "ui/drawer/NavigationButtonDeliveries.h"
#include "ui/drawer/SettingsWindow.h"
#include "ui/drawer/SocialNavigationButtons.h"
#include "ui/drawer/SocialSettings.h"
#include "ui/drawer/WorldNavigatorFriendsPanel.h"
#include "ui/drawer/WorldNavigatorWindow.h"

void AddDrawer(ComponentClasses& classes) {
  classes.Add<DrawerView>();
  // Several classes share a header with a related one, so the list is longer than the includes
  // above. A new component needs its own line here even if its header is already included.
  classes.Add<DrawerWindowView>();
  classes.Add<NavigationButton>();
  classes.Add<NavigationButtonDeliveries>();
  classes.Add<DeliveriesNavigatorWindow>();
  // Its header comes in through DeliveriesNavigatorWindow.h, whose window holds these rows.
  classes.Add<DeliveryTaskView>();
  classes.Add<NavigatorView>();
  classes.Add<HelpSettings>();
  classes.Add<InventoryBoosterArea>();
  classes.Add<InventoryWindow>();
  classes.Add<InboxCell>();
  classes.Add<InboxNavigatorWindow>();
  classes.Add<NavigationButtonMessages>();
  classes.Add<NavigationButtonSettings>();
  classes.Add<SettingsWindow>();
  classes.Add<SocialSettings>();
  classes.Add<WorldNavigatorCell>();
  classes.Add<WorldNavigatorCellShop>();
  classes.Add<WorldNavigatorFriendsPanel>();
  classes.Add<WorldNavigatorFriendsPanelCell>();
  classes.Add<WorldNavigatorWindow>();
}
