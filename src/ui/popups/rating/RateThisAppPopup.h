#pragma once

#include "presentation/popups/Popup.h"

/// Asks the player to rate the game. Players who don't like it can contact customer support.
class RateThisAppPopup : public Popup {
 public:
  static constexpr const char* ClassName = "RateThisAppPopup";
  Handle<Button> GiveLowRating, GiveHighRating;

  /// Returns true after the player has won certain levels, until the popup is shown.
  static bool WillShowRating();
  static void AttemptShowRating();

  void Describe(Fields& fields) override;
  void OnStart() override;
  void GaveLowRating();
  void GaveHighRating();
};
