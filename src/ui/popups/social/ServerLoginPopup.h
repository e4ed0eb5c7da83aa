#pragma once

#include "ui/popups/social/SocialLoginPopup.h"

/// The login window for a server, where people have passwords: new people choose a name and a picture, known
/// ones return to their game.
class ServerLoginPopup : public SocialLoginPopup {
 public:
  static constexpr const char* ClassName = "ServerLoginPopup";
  static constexpr int MaxPasswordLength = 40, MaxCircleLength = 20;

  /// Tabs for new and known people. The selected one is disabled.
  Handle<Button> NewTab, KnownTab;
  Handle<TextField> PasswordField, CircleField;
  /// Only shown to new or known people.
  std::vector<Handle<EngineObject>> PartsForNew, PartsForKnown;
  /// Explains the choice, or why the last answer was refused.
  Handle<Label> Message;

  void Describe(Fields& fields) override;
  void OnStart() override;
  /// Places the cursor in the password field if only the password is missing or wrong.
  void DidOpen() override;
  void Choose(bool isNew);

 protected:
  std::optional<SocialLogin> ReadLogin() override;

 private:
  void Refill(const SocialLogin& refused);

  bool _isNew = true;
};
