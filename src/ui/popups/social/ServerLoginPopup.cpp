/*
 * Adds a password and a circle code to the login window and explains why a login was refused.
 * OnStart first fills in what is known about the player, then lets a refused login overwrite it.
 * DidOpen chooses the field for the cursor from that result. ReadLogin completes the base class's
 * login, or returns nothing while the password is too short.
 */
#include "ui/popups/social/ServerLoginPopup.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "framework/network/HttpClient.h"
#include "meta/social/SocialService.h"
#include "presentation/views/LocalizedRichUiText.h"
#include "service/ServiceProtocol.h"

namespace {

/// Returns the text's key for a reason to refuse a login.
const char* KeyOfProblem(const std::string& error) {
  if (error == ServiceProtocol::NameTakenError) return "LOGIN_NAME_TAKEN";
  if (error == ServiceProtocol::WrongPasswordError) return "LOGIN_WRONG_PASSWORD";
  if (error == ServiceProtocol::UnknownCircleError) return "LOGIN_UNKNOWN_CIRCLE";
  // Any other error ends here, so a new error code needs its own line above to get its own text.
  return "LOGIN_TRY_LATER";
}

}  // namespace

void ServerLoginPopup::Describe(Fields& fields) {
  SocialLoginPopup::Describe(fields);
  fields("PasswordField", PasswordField, FieldRule::Required);
  fields("CircleField", CircleField, FieldRule::Required);
  fields("Message", Message, FieldRule::Required);
}

void ServerLoginPopup::OnStart() {
  SocialLoginPopup::OnStart();
  PasswordField->MaxLetters = MaxPasswordLength;
  CircleField->MaxLetters = MaxCircleLength;
  // An invitation ends in a point and the circle's code; players may paste all of it.
  CircleField->Filter = [](const std::string& text) { return text.substr(text.rfind('.') + 1); };
  for (const auto& field : {PasswordField, CircleField}) {
    field->Confirmed.ListenForever([this] { LoginButton->Invoke(); });
  }
  // Friends share an address that contains the code of their circle.
  CircleField->SetText(HttpClient::OwnServer.Circle);
  const auto* network = Services::Get<SocialNetwork>();
  const auto* social = SocialService::Instance();
  const auto person = social ? social->GetFacebookUser() : std::nullopt;
  // Preselects a new player unless somebody was logged in here before.
  Choose(!network || !network->WasLoggedInHere());
  if (person) {
    NameField->SetText(person->Name);
    if (network) ChooseFace(network->FaceOf(person->Id));
  }
  const SocialLogin* refused = network ? network->RefusedLogin() : nullptr;
  if (!refused) return;
  // Must come before the message below: Refill calls Choose, which writes its general text into
  // the same label.
  Refill(*refused);
  LocalizedRichUiText::Show(Message, KeyOfProblem(network->LoginProblem()));
}

void ServerLoginPopup::DidOpen() {
  SocialLoginPopup::DidOpen();
  const auto* network = Services::Get<SocialNetwork>();
  const bool isRefused = network && network->RefusedLogin();
  const bool isPasswordWrong = isRefused && network->LoginProblem() == ServiceProtocol::WrongPasswordError;
  // Refill has put the refused password back, so a wrong one is removed here.
  if (isPasswordWrong) PasswordField->SetText("");
  const bool isNameKnown = !isRefused && !NameField->Text().empty();
  // After another refusal, such as a taken name, the cursor isn't moved to the password.
  if (!isPasswordWrong && !isNameKnown) return;
  NameField->EndEdit();
  PasswordField->BeginEdit();
}

void ServerLoginPopup::Refill(const SocialLogin& refused) {
  Choose(refused.IsNew);
  NameField->SetText(refused.Name);
  PasswordField->SetText(refused.Password);
  // An old invitation can't be used any more, so the player can connect without it.
  const bool isOld = Services::Need<SocialNetwork>().LoginProblem() == ServiceProtocol::UnknownCircleError;
  CircleField->SetText(isOld ? "" : refused.Circle);
  ChooseFace(refused.Face);
}

void ServerLoginPopup::Choose(bool isNew) {
  SocialLoginPopup::Choose(isNew);
  LocalizedRichUiText::Show(Message, isNew ? "LOGIN_NEW_MESSAGE" : "LOGIN_KNOWN_MESSAGE");
}

std::optional<SocialLogin> ServerLoginPopup::ReadLogin() {
  std::optional<SocialLogin> login = SocialLoginPopup::ReadLogin();
  // The base class's own checks come first; without its login the password isn't looked at.
  if (!login) return login;
  login->Password = PasswordField->Text();
  login->IsNew = IsNew();
  login->Circle = CircleField->Text();
  if (login->Password.size() >= ServiceProtocol::MinPasswordLength) return login;
  // An empty password gets no message, only the cursor; one that is too short gets both.
  if (!login->Password.empty()) LocalizedRichUiText::Show(Message, "LOGIN_SHORT_PASSWORD");
  PasswordField->BeginEdit();
  return std::nullopt;
}
