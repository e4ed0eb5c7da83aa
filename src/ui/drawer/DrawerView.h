#pragma once

#include "engine/animation/Animator.h"
#include "ui/drawer/DrawerWindowView.h"
#include "ui/drawer/NavigatorView.h"

/// The map's drawer: a column of buttons, and a panel that slides out with the window that was tapped.
class DrawerView : public Component {
 public:
  static constexpr const char* ClassName = "DrawerView";
  Handle<Animator> Animate;
  Handle<NavigatorView> Nav;
  Handle<DrawerWindowView> Window;
  /// Behind the open drawer; a tap closes it.
  Handle<Button> Dimmer;
  std::vector<std::string> DrawerDisplayOrderByKey;
  std::vector<std::shared_ptr<AvailableWindow>> WindowChoices;

  void Describe(Fields& fields) override;
  /// Until it has closed for good.
  bool IsOpen() const { return _isOpen; }
  void Close();
  /// Opens the window, changes to it, or closes the drawer when it is the one shown.
  void ChangeWindowViewState(const std::string& windowKey);
  /// Of the button that opens this window; null without one.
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
