#pragma once

#include "engine/widgets/Label.h"
#include "engine/widgets/TextField.h"
#include "presentation/popups/Popup.h"

/// Base of popups about personal data. The player can't close them during a request to the back end.
class GDPRPopup : public Popup {
 public:
  static constexpr const char* ClassName = "GDPRPopup";
  /// Called when a failed request has closed the popup.
  Action OnError;

  /// Disabled during a request.
  bool AllowsBackKey() const override { return !_isWaiting; }

 protected:
  /// Shows either `loading` or the other object.
  void SetWaiting(bool isWaiting, const Handle<EngineObject>& loading, const Handle<EngineObject>& rest);
  /// Closes the popup and then runs the action.
  void Leave(const Action& next);

 private:
  bool _isWaiting = false;
};

/// Requests a copy of the data after the player has typed a code.
class GDPRRequestDataSubmitPopup : public GDPRPopup {
 public:
  static constexpr const char* ClassName = "GDPRRequestDataSubmitPopup";
  Handle<EngineObject> LoadingContainer, CodeContainer;
  Handle<TextField> CodeInput;
  Handle<Label> CodeLbl;
  Handle<Button> SubmitBtn;
  Action OnSubmit;

  void Describe(Fields& fields) override;
  void OnStart() override;
  void SetupCode(const std::string& code);
  void SubmitSelected();

 private:
  std::string _code;
};

/// Shows the status of the request for a copy of the player's data.
class GDPRRequestDataStatusPopup : public GDPRPopup {
 public:
  static constexpr const char* ClassName = "GDPRRequestDataStatusPopup";
  Handle<EngineObject> LoadingContainer, StatusContainer;
  Handle<Label> TitleLbl, SubtitleLbl, CodeLbl, BodyLbl, WebsiteLbl;
  Handle<Button> GoToWebBtn;
  /// Called if the previous request is closed, so that the player can make a new one.
  Action OnGenerateRequest;

  void Describe(Fields& fields) override;
  /// If overrideStatus is empty, the status is requested from the back end.
  void Populate(const std::string& overrideStatus) { _overrideStatus = overrideStatus; }
  void OnStart() override;
  void SetupStatus(const std::string& status);
  static std::string GetSimplifiedStatus(const std::string& status);
  void GoToWeb();

 private:
  std::string _overrideStatus;
};

/// Deletes all data after the player has typed a confirmation.
class GDPRDeleteDataSubmitPopup : public GDPRPopup {
 public:
  static constexpr const char* ClassName = "GDPRDeleteDataSubmitPopup";
  static constexpr const char* Code = "DELETE MY DATA";
  Handle<EngineObject> LoadingContainer, StatusContainer;
  Handle<Label> CodeLbl;
  Handle<TextField> DeleteInput;
  Handle<Button> SubmitBtn;
  Action OnDelete;

  void Describe(Fields& fields) override;
  void OnStart() override;
  void SubmitSelected();
};

/// Last screen after the deletion. Also deletes the data on this device.
class GDPRGoodbyePopup : public GDPRPopup {
 public:
  static constexpr const char* ClassName = "GDPRGoodbyePopup";
  Handle<Button> WebsiteBtn, QuitBtn;
  Handle<Label> WebsiteLbl, CodeLbl;

  bool AllowsBackKey() const override { return false; }
  void Describe(Fields& fields) override;
  void OnStart() override;
  void Website();

 private:
  std::string _address;
};
