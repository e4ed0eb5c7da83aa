#pragma once

#include "presentation/popups/Popup.h"

/// After certain levels, asks for permission to send notifications. Players who have declined are asked again
/// after the next such level.
class StayUpToDatePopup : public Popup {
 public:
  static constexpr const char* ClassName = "StayUpToDatePopup";
  Handle<Button> YesPleaseButton, NoThanksButton;

  /// Returns false if there is nothing to ask.
  static bool TryToShowAfterLevel();

  void Describe(Fields& fields) override;
  void OnStart() override;
  /// Declines.
  void Back() override;

 protected:
  void OnEnable() override;
};
