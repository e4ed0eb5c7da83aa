#pragma once

#include "ui/popups/social/SocialLoginPopup.h"

/// The login window for a server, where people have passwords.
class ServerLoginPopup : public SocialLoginPopup {
 public:
  static constexpr const char* ClassName = "ServerLoginPopup";
  static constexpr int MaxPasswordLength = 40, MaxCircleLength = 20;

  Handle<TextField> PasswordField, CircleField;
  /// Explains the choice, or why the last answer was refused.
  Handle<Label> Message;

  void Describe(Fields& fields) override;
  void OnStart() override;
  /// Places the cursor in the password field if only the password is missing or wrong.
  void DidOpen() override;
  void Choose(bool isNew) override;

 protected:
  std::optional<SocialLogin> ReadLogin() override;

 private:
  void Refill(const SocialLogin& refused);
};
