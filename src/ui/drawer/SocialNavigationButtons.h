#pragma once

#include "engine/widgets/Label.h"
#include "framework/core/Signal.h"
#include "ui/drawer/NavigationButton.h"

/// Base of those whose news follow from the player.
class PlayerNavigationButton : public NavigationButton {
 public:
  static constexpr const char* ClassName = "PlayerNavigationButton";

 protected:
  void OnFirstFrame() override;

 private:
  Subscription _playerChanges;
};

/// Shows how many messages wait.
class NavigationButtonMessages : public PlayerNavigationButton {
 public:
  static constexpr const char* ClassName = "NavigationButtonMessages";
  Handle<Label> NotificationText;

  void Describe(Fields& fields) override;
  void RefreshNotification() override;
};

/// Shows that the player has to log in to the social network anew, or that an answer of the support waits.
class NavigationButtonSettings : public PlayerNavigationButton {
 public:
  static constexpr const char* ClassName = "NavigationButtonSettings";
  void RefreshNotification() override;

 private:
  Subscription _answers;
};
