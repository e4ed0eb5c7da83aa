#pragma once

#include "presentation/popups/Popup.h"

/// Asks for permission to send notifications after certain levels. Players who decline are asked again after
/// the next of these levels.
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
