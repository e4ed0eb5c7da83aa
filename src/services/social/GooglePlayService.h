#pragma once

#include <functional>
#include <optional>
#include <string>

#include "framework/core/Signal.h"
#include "meta/social/SocialService.h"
#include "sdk/gameservices/GameServices.h"

class AccountManager;
class Preferences;

/// Signs the player in to the device's game services, and remembers this for the next start and for the next
/// player of the device. Owned by the application context. Main thread only.
class GooglePlayService {
 public:
  static constexpr const char* PlayerPrefsIdKey = "GooglePlayUserId";
  /// Id in the game services.
  static constexpr const char* StarsLeaderboard = "stars";

  /// All must outlive this object. Signs in automatically if the player has signed in before and hasn't
  /// signed out since.
  GooglePlayService(GameServices& services, Preferences& device, AccountManager& account);

  /// Sent after each sign-in.
  Signal<> AuthenticatedListeners;
  // Open the services' screens. Installed by `GameContext`.
  std::function<void()> ShowLeaderboard, ShowAchievements;

  void Authenticate(ISocialService::Success callback);
  void SignOut();
  bool IsLoggedIn() const { return _services.IsAuthenticated(); }
  std::optional<SocialUser> GetGooglePlayUser() const;
  GameServices& Platform() const { return _services; }

 private:
  GameServices& _services;
  Preferences& _device;
  Subscription _playerSwitched;
};
