#pragma once

#include "engine/core/Handle.h"
#include "engine/widgets/Button.h"

/// The settings' ways to help and to what is kept of the player. Stands beside the settings window.
class HelpSettings : public Component {
 public:
  static constexpr const char* ClassName = "HelpSettings";
  Handle<Button> HelpButton, PrivacyPolicyButton;
  /// Only where the law gives players a say over their data.
  Handle<Button> DataButton;
  /// The team has answered.
  Handle<EngineObject> HelpNotificationBadge;

  void Describe(Fields& fields) override;

 protected:
  void OnCreate() override;
  void OnEnable() override { ShowBadge(); }

 private:
  void OpenHelp();
  void ShowBadge();
  Subscription _onNotification;
};
