#pragma once

#include "presentation/popups/PopupOpenings.h"

/// What friends do for one another. Defined beside the popups in `ui/popups/social`.
class FriendsPopups : public PopupOpenings {
 public:
  static Popup* OpenAskForLivesPopup();
  static Popup* OpenSendLivesPopup();
  /// At most once in a day, and once for each run of the game or return to it.
  static void TryPeriodicSendLivesPopup();
  static void SetShouldOfferSendingLives(bool shouldOffer);
  static void ShowFriendsNotReached();
  // The views of the device's game services.
  static void OpenLeaderboard();
  static void OpenAchievements();
  static void DoInviteMoreFacebookFriends();
};
