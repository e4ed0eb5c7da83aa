#pragma once

#include "presentation/popups/Popup.h"

/// Leaving now loses the levels that were won in this shop.
class WarnLoseAllProgressPopup : public Popup {
 public:
  static constexpr const char* ClassName = "WarnLoseAllProgressPopup";
  Handle<Button> GiveUpButton, KeepGoingButton;

  void Describe(Fields& fields) override;
  void OnStart() override;
  /// Either may be empty.
  void Initialize(Action giveUpAction, Action keepGoingAction);
  /// Nothing is lost by the back key.
  void Back() override { CloseAndRun(_keepGoingAction); }

 private:
  void CloseAndRun(Action action);

  Action _giveUpAction, _keepGoingAction;
};
