/*
 * Runs the login window: a person types a name, picks a face, and the caller gets both back as a
 * SocialLogin. A tap on the login button or a confirmed name leads through LogIn to ReadLogin, and
 * a complete login goes on to Finish. The answer goes through _callback, which is emptied as it is
 * taken, so Finish and WillDestroy can't both answer.
 */
#include "ui/popups/social/SocialLoginPopup.h"

#include "engine/art/VectorArt.h"
#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/resources/TextResources.h"
#include "presentation/popups/SocialPopups.h"

namespace {

/// Draws the picture at double size.
Image DrawFace(const std::string& face) {
  const std::string file =
      Engine::Current().Options().DataFolder + "/art/" + SocialLoginPopup::FacesFolder + face + ".svg";
  return RasteriseSvg(TextResources::ReadFile(file).value_or(""), 2).Picture;
}

}  // namespace

void SocialLoginPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("NameField", NameField, FieldRule::Required);
  fields("LoginButton", LoginButton, FieldRule::Required);
  fields("Faces", Faces, FieldRule::Required);
  fields("Mark", Mark, FieldRule::Required);
  fields("NewTab", NewTab, FieldRule::Required);
  fields("KnownTab", KnownTab, FieldRule::Required);
  fields("PartsForNew", PartsForNew, FieldRule::Required);
  fields("PartsForKnown", PartsForKnown, FieldRule::Required);
}

void SocialLoginPopup::OnStart() {
  OnAnswer(LoginButton, [this] { LogIn(); });
  for (size_t i = 0; i < Faces.size(); ++i) OnTap(Faces[i], [this, i] { ChooseFace(i); });
  NameField->MaxLetters = MaxNameLength;
  // Confirming the text invokes the button, so both ways of logging in share one handler.
  NameField->Confirmed.ListenForever([this] { LoginButton->Invoke(); });
  // Faces must not be empty here, because index 0 is used directly.
  ChooseFace(0);
  for (const bool isNew : {true, false}) {
    OnTap(isNew ? NewTab : KnownTab, [this, isNew] {
      // Has to come before EditName: switching tabs can show or hide the name field, and EditName
      // skips an inactive one.
      Choose(isNew);
      EditName();
    });
  }
}

void SocialLoginPopup::Choose(bool isNew) {
  _isNew = isNew;
  NewTab->IsInteractable = !isNew;
  KnownTab->IsInteractable = isNew;
  for (const auto& part : PartsForNew) part->SetActive(isNew);
  for (const auto& part : PartsForKnown) part->SetActive(!isNew);
}

void SocialLoginPopup::ChooseFace(size_t index) {
  _face = index;
  Mark->SetParent(&Faces[index]->Object(), false);
}

// If several buttons share the name, the last one wins, because the loop runs on after a match.
void SocialLoginPopup::ChooseFace(const std::string& name) {
  for (size_t i = 0; i < Faces.size(); ++i) {
    if (Faces[i]->Object().Name == name) ChooseFace(i);
  }
}

std::string SocialLoginPopup::TypedName() const {
  const std::string& text = NameField->Text();
  const size_t start = text.find_first_not_of(' ');
  // Trims spaces at both ends and keeps inner ones: for "  Ann Lee ", start is 2 and the last
  // letter is at 8, so 7 characters remain.
  return start == std::string::npos ? "" : text.substr(start, text.find_last_not_of(' ') - start + 1);
}

void SocialLoginPopup::DidOpen() {
  Popup::DidOpen();
  EditName();
}

void SocialLoginPopup::EditName() {
  if (NameField->Object().IsActive()) NameField->BeginEdit();
}

std::optional<SocialLogin> SocialLoginPopup::ReadLogin() {
  if (TypedName().empty()) {
    NameField->BeginEdit();
    return std::nullopt;
  }
  const std::string face = Faces[_face]->Object().Name;
  // The picture is drawn for new people; known ones send an empty image along with the face's
  // name.
  return SocialLogin{TypedName(), face, _isNew ? DrawFace(face) : Image()};
}

void SocialLoginPopup::LogIn() {
  const std::optional<SocialLogin> who = ReadLogin();
  who ? Finish(*who) : AskAgain();
}

void SocialLoginPopup::Finish(const SocialLogin& login) {
  // Taken out before Close, or WillDestroy could answer with nullopt first and the login would be
  // lost.
  const auto callback = std::exchange(_callback, nullptr);
  Close();
  SafeInvoke(callback, login);
}

void SocialLoginPopup::WillDestroy() {
  // The callback must run however the popup is closed.
  SafeInvoke(std::exchange(_callback, nullptr), std::nullopt);
}

void SocialPopups::RequestSocialLogin(std::function<void(std::optional<SocialLogin>)> callback) {
  const auto* network = Services::Get<SocialNetwork>();
  const char* const name = network && network->HasPasswords() ? "ServerLoginPopup" : "DeviceLoginPopup";
  if (!Open<SocialLoginPopup>(name, &SocialLoginPopup::Populate, callback)) {
    // Without a window there is no WillDestroy to answer, so the caller is told here.
    callback(std::nullopt);
  }
}
