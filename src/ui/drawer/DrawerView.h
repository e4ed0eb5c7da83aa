#pragma once

#include "engine/animation/Animator.h"
#include "ui/drawer/DrawerWindowView.h"
#include "ui/drawer/NavigatorView.h"

/// The map's drawer: a column of buttons, and a panel with the selected window.
class DrawerView : public Component {
 public:
  static constexpr const char* ClassName = "DrawerView";
  Handle<Animator> Animate;
  Handle<NavigatorView> Nav;
  Handle<DrawerWindowView> Window;
  /// Dims the map while the drawer is open. A tap closes the drawer.
  Handle<Button> Dimmer;
  std::vector<std::string> DrawerDisplayOrderByKey;
  std::vector<std::shared_ptr<AvailableWindow>> WindowChoices;

  void Describe(Fields& fields) override;
  /// Also true during the closing animation.
  bool IsOpen() const { return _isOpen; }
  bool IsShowing(const std::string& windowKey) const {
    return _isOpen && !_isClosing && _currentWindowId == windowKey;
  }
  void Close();
  /// Shows the window and opens the drawer if necessary. Closes the drawer if this window is already shown.
  void ChangeWindowViewState(const std::string& windowKey);
  /// Icon of the button for this window, or null.
  const Transform* GetIconOf(const std::string& windowKey) const;

 protected:
  void OnCreate() override;
  void OnFirstFrame() override;
  void OnEnable() override;
  void OnDisable() override { _isClosing = false; }

 private:
  void HandleStateExit(int state);
  static void SendOpenWindowAnalytics(const std::string& windowKey);

  bool _isOpen = false, _isClosing = false;
  std::string _currentWindowId;
  OrderedMap<std::string, std::shared_ptr<AvailableWindow>> _windowData;
  Subscription _exits;
};
