#pragma once

#include <functional>
#include <optional>
#include <string>

#include "framework/core/Signal.h"
#include "meta/social/SocialService.h"
#include "sdk/gameservices/GameServices.h"

class Preferences;

/// Signs the player in to the device's game services, and remembers that for the next start. Owned by the
/// application context. Main thread only.
class GooglePlayService {
 public:
  static constexpr const char* PlayerPrefsIdKey = "GooglePlayUserId";
  /// Settings of the game's project there.
  static constexpr const char* StarsLeaderboard = "stars";

  /// Both must outlive it. Signs in unseen when the player was signed in at the end of the last run.
  GooglePlayService(GameServices& services, Preferences& device);

  /// After each sign-in.
  Signal<> AuthenticatedListeners;
  // The services' own views. Set by who shows them.
  std::function<void()> ShowLeaderboard, ShowAchievements;

  void Authenticate(ISocialService::Success callback);
  void SignOut();
  bool IsLoggedIn() const { return _services.IsAuthenticated(); }
  std::optional<SocialUser> GetGooglePlayUser() const;
  GameServices& Platform() const { return _services; }

 private:
  GameServices& _services;
  Preferences& _device;
};
