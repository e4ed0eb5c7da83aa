#pragma once

#include "presentation/popups/PopupOpenings.h"

/// Popups for requests and gifts between friends. Implemented in `ui/popups/social`.
class FriendsPopups : public PopupOpenings {
 public:
  static Popup* OpenAskForLivesPopup();
  static Popup* OpenSendLivesPopup();
  /// Offers to send lives, at most once a day and only if `SetShouldOfferSendingLives` allows it.
  static void TryPeriodicSendLivesPopup();
  static void SetShouldOfferSendingLives(bool shouldOffer);
  static void ShowSendingFailed();
  // OpenLeaderboard and OpenAchievements show data of the device's game services.
  static void OpenLeaderboard();
  static void OpenAchievements();
  static void DoInviteMoreFacebookFriends();
};
