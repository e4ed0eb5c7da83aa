#pragma once

#include "presentation/popups/Popup.h"

/// Warns that giving up resets the shop's progress.
class WarnLoseAllProgressPopup : public Popup {
 public:
  static constexpr const char* ClassName = "WarnLoseAllProgressPopup";
  Handle<Button> GiveUpButton, KeepGoingButton;

  void Describe(Fields& fields) override;
  void OnStart() override;
  /// The actions are optional.
  void Initialize(Action giveUpAction, Action keepGoingAction);
  /// The back key acts like KeepGoingButton.
  void Back() override { CloseAndRun(_keepGoingAction); }

 private:
  void CloseAndRun(Action action);

  Action _giveUpAction, _keepGoingAction;
};
