#pragma once

#include <optional>

#include "framework/threading/MaintenanceTimer.h"
#include "ui/drawer/NavigationButton.h"

/// Ids of the drawer's windows.
struct NavigatorViewOptionKeys {
  static constexpr const char* Settings = "window_settings";
  static constexpr const char* Inbox = "window_messages";
  static constexpr const char* Map = "window_map";
  static constexpr const char* Deliveries = "window_deliveries";
  static constexpr const char* Inventory = "window_inventory";
  static std::vector<std::string> NavigationOptionsList() {
    return {Deliveries, Settings, Inventory, Map, Inbox};
  }
};

/// The drawer's column of buttons.
class NavigatorView : public Component {
 public:
  static constexpr const char* ClassName = "NavigatorView";
  using SelectWindow = std::function<void(const std::string& windowId)>;

  std::shared_ptr<Sprite> SelectedImg, DeselectedImg;
  /// Shift of the selected button to the left, as a fraction of its width.
  float ExtendedButtonPercentage = 0.1f;
  Handle<RectTransform> Content;
  SelectWindow OnSelectNavigationAction;

  void Describe(Fields& fields) override;
  void Initialize();
  NavigationButton* AddNavigation(const AvailableWindow& window);
  /// Returns null if the window has no button.
  NavigationButton* GetButtonForOption(const std::string& windowId) const {
    return _buttons.Get(windowId).Get();
  }
  /// An unknown id clears the selection.
  void SelectNavigationToWindow(const std::string& windowId);
  void RefreshButtons();

 private:
  OrderedMap<std::string, Handle<NavigationButton>> _buttons;
  Subscription _playerChanges;
  /// Some windows become available while the player is on the map.
  std::optional<MaintenanceTimer> _everySecond;
};
