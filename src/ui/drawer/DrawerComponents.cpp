#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/drawer/DrawerView.h"

void AddDrawer(ComponentClasses& classes) {
  classes.Add<DrawerView>();
  classes.Add<DrawerWindowView>();
  classes.Add<NavigationButton>();
  classes.Add<NavigatorView>();
}
