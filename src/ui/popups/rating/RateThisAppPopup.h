#pragma once

#include "presentation/popups/Popup.h"

/// Asks the player to rate the game. Players who don't like it can contact customer support.
class RateThisAppPopup : public Popup {
 public:
  static constexpr const char* ClassName = "RateThisAppPopup";
  Handle<Button> GiveLowRating, GiveHighRating;

  /// Returns whether the question is due. `AppRatingManager` schedules it after certain levels.
  static bool WillShowRating();
  static void AttemptShowRating();

  void Describe(Fields& fields) override;
  void OnStart() override;
  void GaveLowRating();
  void GaveHighRating();
};
