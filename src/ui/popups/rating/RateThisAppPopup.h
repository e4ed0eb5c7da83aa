#pragma once

#include "presentation/popups/Popup.h"

/// Asks how the player likes the game. Whoever doesn't may tell why.
class RateThisAppPopup : public Popup {
 public:
  static constexpr const char* ClassName = "RateThisAppPopup";
  Handle<Button> GiveLowRating, GiveHighRating;

  /// The question is due since a level was won.
  static bool WillShowRating();
  static void AttemptShowRating();

  void Describe(Fields& fields) override;
  void OnStart() override;
  void GaveLowRating();
  void GaveHighRating();
};
