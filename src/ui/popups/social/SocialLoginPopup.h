#pragma once

#include "engine/widgets/TextField.h"
#include "presentation/popups/Popup.h"
#include "sdk/social/SocialNetwork.h"

/// The social network's own window, in which the player says who they are: a name, and a face from a few.
class SocialLoginPopup : public Popup {
 public:
  static constexpr const char* ClassName = "SocialLoginPopup";
  /// Below the folder of the art.
  static constexpr const char* FacesFolder = "faces/";
  static constexpr int LongestName = 16;

  Handle<TextField> NameField;
  Handle<Button> LoginButton;
  /// Each shows the drawing of its object's name.
  std::vector<Handle<Button>> Faces;
  /// Lies on the chosen face.
  Handle<EngineObject> Mark;

  void Describe(Fields& fields) override;
  void OnStart() override;
  void Populate(SocialNetwork::LoginCallback callback) { _callback = std::move(callback); }
  void DidOpen() override;
  void WillDestroy() override;
  void ChooseFace(size_t index);

 private:
  void LogIn();
  std::string TypedName() const;

  SocialNetwork::LoginCallback _callback;
  size_t _face = 0;
};
