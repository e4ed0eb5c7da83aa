#pragma once

#include "engine/widgets/TextField.h"
#include "presentation/popups/Popup.h"
#include "sdk/social/SocialNetwork.h"

/// The social network's login window, in which the player enters a name and selects a picture.
class SocialLoginPopup : public Popup {
 public:
  static constexpr const char* ClassName = "SocialLoginPopup";
  /// Subfolder of the art folder.
  static constexpr const char* FacesFolder = "faces/";
  static constexpr int MaxNameLength = 16;

  Handle<TextField> NameField;
  Handle<Button> LoginButton;
  /// The name of each button's object is the name of its picture.
  std::vector<Handle<Button>> Faces;
  /// Marks the selected picture.
  Handle<EngineObject> Mark;

  void Describe(Fields& fields) override;
  void OnStart() override;
  void Populate(SocialNetwork::LoginCallback callback) { _callback = std::move(callback); }
  void DidOpen() override;
  void WillDestroy() override;
  void ChooseFace(size_t index);

 protected:
  /// Returns nothing if something is missing, and sets the cursor there.
  virtual std::optional<SocialLogin> ReadLogin();

 private:
  void LogIn();
  std::string TypedName() const;

  SocialNetwork::LoginCallback _callback;
  size_t _face = 0;
};
