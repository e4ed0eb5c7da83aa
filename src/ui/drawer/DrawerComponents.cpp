#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/drawer/DrawerView.h"
#include "ui/drawer/InventoryBoosterArea.h"
#include "ui/drawer/InventoryWindow.h"
#include "ui/drawer/SettingsWindow.h"
#include "ui/drawer/WorldNavigatorFriendsPanel.h"
#include "ui/drawer/WorldNavigatorWindow.h"

void AddDrawer(ComponentClasses& classes) {
  classes.Add<DrawerView>();
  classes.Add<DrawerWindowView>();
  classes.Add<NavigationButton>();
  classes.Add<NavigatorView>();
  classes.Add<InventoryBoosterArea>();
  classes.Add<InventoryWindow>();
  classes.Add<SettingsWindow>();
  classes.Add<WorldNavigatorCell>();
  classes.Add<WorldNavigatorCellShop>();
  classes.Add<WorldNavigatorFriendsPanel>();
  classes.Add<WorldNavigatorFriendsPanelCell>();
  classes.Add<WorldNavigatorWindow>();
}
