#pragma once

#include "engine/widgets/Label.h"
#include "framework/core/Signal.h"
#include "ui/drawer/NavigationButton.h"

/// Base of buttons with notifications that depend on the player's data.
class PlayerNavigationButton : public NavigationButton {
 public:
  static constexpr const char* ClassName = "PlayerNavigationButton";

 protected:
  void OnFirstFrame() override;

 private:
  Subscription _playerChanges;
};

/// Shows the number of messages.
class NavigationButtonMessages : public PlayerNavigationButton {
 public:
  static constexpr const char* ClassName = "NavigationButtonMessages";
  Handle<Label> NotificationText;

  void Describe(Fields& fields) override;
  void RefreshNotification() override;
};

/// Marked if the player has to log in to the social network again, or if support has replied.
class NavigationButtonSettings : public PlayerNavigationButton {
 public:
  static constexpr const char* ClassName = "NavigationButtonSettings";
  void RefreshNotification() override;

 private:
  Subscription _answers;
};
