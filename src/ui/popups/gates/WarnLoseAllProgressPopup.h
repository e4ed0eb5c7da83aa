#pragma once

#include "presentation/popups/Popup.h"

/// Asks whether the player really wants to leave a shop and lose what was won there. One of the two actions
/// always follows.
class WarnLoseAllProgressPopup : public Popup {
 public:
  static constexpr const char* ClassName = "WarnLoseAllProgressPopup";
  Handle<Button> GiveUpButton, KeepGoingButton;

  void Describe(Fields& fields) override;
  /// Each may be null.
  void Initialize(Action giveUpAction, Action keepGoingAction);
  void OnStart() override;
  void Back() override { Decide(_keepGoingAction); }

 private:
  void Decide(Action action);
  Action _giveUpAction, _keepGoingAction;
};
