#pragma once

#include "presentation/popups/Popup.h"

/// Asks whether the game may send notifications: who was never asked, and once more who wanted none.
class StayUpToDatePopup : public Popup {
 public:
  static constexpr const char* ClassName = "StayUpToDatePopup";
  Handle<Button> YesPleaseButton, NoThanksButton;

  /// False when there is nothing to ask.
  static bool TryToShowAfterLevel();

  void Describe(Fields& fields) override;
  void OnStart() override;
  /// Declines.
  void Back() override;

 protected:
  void OnEnable() override;
};
