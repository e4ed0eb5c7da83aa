#pragma once

#include <functional>
#include <optional>
#include <string>

#include "framework/core/Signal.h"
#include "meta/social/SocialService.h"
#include "sdk/gameservices/GameServices.h"

class Preferences;

/// Signs the player in to the device's game services, and remembers this for later log-ins. Owned by the
/// application context. Main thread only.
class GooglePlayService {
 public:
  static constexpr const char* PlayerPrefsIdKey = "GooglePlayUserId";
  /// Id in the game services.
  static constexpr const char* StarsLeaderboard = "stars";

  /// Both must outlive this object.
  GooglePlayService(GameServices& services, Preferences& device) : _services(services), _device(device) {}

  /// Sent after each sign-in.
  Signal<> AuthenticatedListeners;
  // Open the services' screens. Installed by `GameContext`.
  std::function<void()> ShowLeaderboard, ShowAchievements;

  void Authenticate(ISocialService::Success callback);
  /// Signs in if this device was signed in before and hasn't signed out since. Called after each log-in to
  /// the online service, because the game services know each account under another name.
  void AuthenticateAgain();
  void SignOut();
  bool IsLoggedIn() const { return _services.IsAuthenticated(); }
  std::optional<SocialUser> GetGooglePlayUser() const;
  GameServices& Platform() const { return _services; }

 private:
  GameServices& _services;
  Preferences& _device;
};
