/*
 * Opens the deliveries window by pressing its drawer button in code, so the normal click path
 * runs.
 */
#include "ui/drawer/OpenDeliveriesNavigatorWindowLiveOpsPromptAction.h"

#include "engine/core/Engine.h"
#include "framework/core/SafeInvoke.h"
#include "ui/drawer/DrawerView.h"
#include "ui/map/MapSceneController.h"

void OpenDeliveriesNavigatorWindowLiveOpsPromptAction::DoAction(LiveOpsEventTracker, Completion done) {
  const auto* map = Engine::Current().FindComponent<MapSceneController>();
  const NavigationButton* button =
      map && map->Drawer ? map->Drawer->Nav->GetButtonForOption(NavigatorViewOptionKeys::Deliveries)
                         : nullptr;
  // The button of the visible window closes the drawer.
  if (button && !map->Drawer->IsShowing(NavigatorViewOptionKeys::Deliveries)) button->Btn->Invoke();
  // Passes true if the button exists, even when the window was already showing, and false without
  // a map, drawer or button.
  SafeInvoke(done, button != nullptr);
}
