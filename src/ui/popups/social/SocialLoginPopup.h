#pragma once

#include "engine/widgets/TextField.h"
#include "presentation/popups/Popup.h"
#include "sdk/social/SocialNetwork.h"

/// Base of the social network's login windows: new people enter a name and select a picture, known ones
/// return to their game.
class SocialLoginPopup : public Popup {
 public:
  /// Subfolder of the art folder.
  static constexpr const char* FacesFolder = "faces/";
  static constexpr int MaxNameLength = 16;

  Handle<TextField> NameField;
  Handle<Button> LoginButton;
  /// The name of each button's object is the name of its picture.
  std::vector<Handle<Button>> Faces;
  /// Marks the selected picture.
  Handle<EngineObject> Mark;
  /// Tabs for new and known people. The selected one is disabled.
  Handle<Button> NewTab, KnownTab;
  /// Only shown to new or known people.
  std::vector<Handle<EngineObject>> PartsForNew, PartsForKnown;

  void Describe(Fields& fields) override;
  void OnStart() override;
  void Populate(SocialNetwork::LoginCallback callback) { _callback = std::move(callback); }
  void DidOpen() override;
  void WillDestroy() override;
  void ChooseFace(size_t index);
  /// Does nothing if there is no picture with this name.
  void ChooseFace(const std::string& name);
  virtual void Choose(bool isNew);

 protected:
  bool IsNew() const { return _isNew; }
  /// Places the cursor in the name's field, if it is shown.
  void EditName();
  /// Closes the window and passes on the login.
  void Finish(const SocialLogin& login);
  /// Returns nothing if something is missing, and sets the cursor there.
  virtual std::optional<SocialLogin> ReadLogin();

 private:
  void LogIn();
  std::string TypedName() const;

  SocialNetwork::LoginCallback _callback;
  size_t _face = 0;
  bool _isNew = true;
};
