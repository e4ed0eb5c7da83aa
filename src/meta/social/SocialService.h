#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/core/Services.h"
#include "framework/core/Signal.h"
#include "meta/player/FacebookFriend.h"
#include "meta/social/SocialEvent.h"

class PlayerData;

/// Somebody as the social network or the game services know them.
struct SocialUser {
  std::string Id, Name;
};

/// Everything that the game does with friends, and with the device's own game services. Each operation that
/// takes a callback calls it exactly once, later, on the main thread, however it went.
class ISocialService {
 public:
  using Completion = std::function<void()>;
  using Success = std::function<void(bool)>;
  using Friends = std::vector<FacebookFriend>;
  virtual ~ISocialService() = default;

  /// After a request to friends has reached them.
  Signal<SocialEvent> SocialEventListeners;

  /// The player's account is linked to the social network.
  virtual bool IsLoggedIntoFacebook() const = 0;
  /// This device holds a session there. Independent of the link.
  virtual bool IsLoggedIntoFacebookSdk() const = 0;
  /// Nothing while the account isn't linked.
  virtual std::optional<SocialUser> GetFacebookUser() const = 0;
  virtual bool IsLoggedIntoGooglePlay() const = 0;
  virtual std::optional<SocialUser> GetGooglePlayUser() const = 0;
  /// The entry point stands in analytics.
  virtual void ConnectToFacebook(const std::string& entryPoint, Success callback) = 0;
  virtual void DisconnectFacebook(Completion callback) = 0;
  virtual void ConnectToGooglePlay(Success callback) = 0;
  virtual void DisconnectGooglePlay() = 0;
  virtual void OpenGooglePlayLeaderboards() = 0;
  virtual void OpenGooglePlayAchievements() = 0;
  /// The documents of the friends who play.
  virtual void GetFriends(std::function<void(std::vector<std::shared_ptr<PlayerData>>)> callback) = 0;
  virtual void GetInviteableFriends(std::function<void(Friends)> callback) = 0;
  virtual void SendLives(int count, const Friends& friends, Success callback) = 0;
  virtual void AskForLives(int count, const Friends& friends, Success callback) = 0;
  virtual void InviteFriends(const Friends& friends, Success callback) = 0;
  virtual void ShareLevelWin(const std::string& levelNumber, const std::string& levelMode,
                             Success callback) = 0;
  virtual void UnlockAchievement(const std::string& id) = 0;
  /// For all that the player has reached on the map; after each won level.
  virtual void CheckAchievements() = 0;
};

/// The way to it; null while the game has none.
struct SocialService {
  static ISocialService* Instance() { return Services::Get<ISocialService>(); }
  /// The player's own id at the network, by which their picture is found; empty while the account isn't
  /// linked.
  static std::string UserId() {
    const auto user = Services::Need<ISocialService>().GetFacebookUser();
    return user ? user->Id : "";
  }
};
