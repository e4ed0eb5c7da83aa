#pragma once

#include "engine/widgets/Label.h"
#include "engine/widgets/TextField.h"
#include "presentation/popups/Popup.h"

/// Base of the popups about the player's data, which wait for an answer of the back end.
class GDPRPopup : public Popup {
 public:
  static constexpr const char* ClassName = "GDPRPopup";
  /// The request failed; the popup has closed.
  Action OnError;

  /// Not while a request is under way.
  bool AllowsBackKey() const override { return !_isWaiting; }

 protected:
  /// Shows one of the two.
  void SetWaiting(bool isWaiting, const Handle<EngineObject>& loading, const Handle<EngineObject>& rest);
  /// Closes, then goes on.
  void Leave(const Action& next);

 private:
  bool _isWaiting = false;
};

/// Asks for a copy, once the player has typed a code.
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

/// What became of the request for a copy.
class GDPRRequestDataStatusPopup : public GDPRPopup {
 public:
  static constexpr const char* ClassName = "GDPRRequestDataStatusPopup";
  Handle<EngineObject> LoadingContainer, StatusContainer;
  Handle<Label> TitleLbl, SubtitleLbl, CodeLbl, BodyLbl, WebsiteLbl;
  Handle<Button> GoToWebBtn;
  /// The old request is finished, so there can be a new one.
  Action OnGenerateRequest;

  void Describe(Fields& fields) override;
  /// Empty: the back end is asked.
  void Populate(const std::string& overrideStatus) { _overrideStatus = overrideStatus; }
  void OnStart() override;
  void SetupStatus(const std::string& status);
  static std::string GetSimplifiedStatus(const std::string& status);
  void GoToWeb();

 private:
  std::string _overrideStatus;
};

/// Deletes everything, once the player has typed that he means it.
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

/// The last thing that the player sees: everything has gone, and nothing is kept any more.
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
