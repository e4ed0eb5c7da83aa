#pragma once

#include <optional>

#include "framework/threading/MaintenanceTimer.h"
#include "ui/drawer/NavigationButton.h"

/// The ids of the drawer's windows.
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
  /// How far the selected one stands out, as a part of its width.
  float ExtendedButtonPercentage = 0.1f;
  Handle<RectTransform> Content;
  SelectWindow OnSelectNavigationAction;

  void Describe(Fields& fields) override;
  void Initialize();
  NavigationButton* AddNavigation(const AvailableWindow& window);
  /// Null for a window without a button.
  NavigationButton* GetButtonForOption(const std::string& windowId) const {
    return _buttons.Get(windowId).Get();
  }
  /// An unknown id selects none.
  void SelectNavigationToWindow(const std::string& windowId);
  void RefreshButtons();

 private:
  OrderedMap<std::string, Handle<NavigationButton>> _buttons;
  Subscription _playerChanges;
  /// Some windows come into the player's reach while he looks at the map.
  std::optional<MaintenanceTimer> _everySecond;
};
