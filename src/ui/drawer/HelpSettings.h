#pragma once

#include "engine/core/Handle.h"
#include "engine/widgets/Button.h"

/// Section of the settings window with the help, privacy and data buttons.
class HelpSettings : public Component {
 public:
  static constexpr const char* ClassName = "HelpSettings";
  Handle<Button> HelpButton, PrivacyPolicyButton;
  /// Only shown in GDPR countries.
  Handle<Button> DataButton;
  /// Shown while support has unread replies.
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
