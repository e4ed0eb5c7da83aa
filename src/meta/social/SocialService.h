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

/// A user of the social network or the game services.
struct SocialUser {
  std::string Id, Name;
};

/// Access to the social network and the device's game services. Callbacks are called exactly once, later, on
/// the main thread, whatever the result.
class ISocialService {
 public:
  using Completion = std::function<void()>;
  using Success = std::function<void(bool)>;
  using Friends = std::vector<FacebookFriend>;
  using FriendDocuments = std::vector<std::shared_ptr<PlayerData>>;
  virtual ~ISocialService() = default;

  /// Sent when the social network has accepted a request to friends.
  Signal<SocialEvent> SocialEventListeners;

  /// Returns whether the account is linked to the social network.
  virtual bool IsLoggedIntoFacebook() const = 0;
  /// Returns whether this device has a session on the social network. Independent of the link.
  virtual bool IsLoggedIntoFacebookSdk() const = 0;
  /// Returns nothing if the account isn't linked.
  virtual std::optional<SocialUser> GetFacebookUser() const = 0;
  virtual bool IsLoggedIntoGooglePlay() const = 0;
  virtual std::optional<SocialUser> GetGooglePlayUser() const = 0;
  /// entryPoint is reported to analytics.
  virtual void ConnectToFacebook(const std::string& entryPoint, Success callback) = 0;
  virtual void DisconnectFacebook(Completion callback) = 0;
  virtual void ConnectToGooglePlay(Success callback) = 0;
  virtual void DisconnectGooglePlay() = 0;
  virtual void OpenGooglePlayLeaderboards() = 0;
  virtual void OpenGooglePlayAchievements() = 0;
  /// Calls back with the documents of friends who play the game, or with nothing if the request fails.
  virtual void GetFriends(std::function<void(std::optional<FriendDocuments>)> callback) = 0;
  /// Like `GetFriends`, but loads a single friend. The list is empty for others.
  /// account: the friend's id in the back end.
  virtual void GetFriend(const std::string& account,
                         std::function<void(std::optional<FriendDocuments>)> callback) = 0;
  virtual void GetInviteableFriends(std::function<void(Friends)> callback) = 0;
  virtual void SendLives(int count, const Friends& friends, Success callback) = 0;
  virtual void AskForLives(int count, const Friends& friends, Success callback) = 0;
  virtual void InviteFriends(const Friends& friends, Success callback) = 0;
  virtual void ShareLevelWin(const std::string& levelNumber, const std::string& levelMode,
                             Success callback) = 0;
  virtual void UnlockAchievement(const std::string& id) = 0;
  /// Updates achievements for the progress on the map. Called after each won level.
  virtual void CheckAchievements() = 0;
};

/// Access to the service, which is null if the game has none.
struct SocialService {
  static ISocialService* Instance() { return Services::Get<ISocialService>(); }
  /// The player's id on the social network, for finding the player's picture. Empty if the account isn't
  /// linked.
  static std::string UserId() {
    const auto user = Services::Need<ISocialService>().GetFacebookUser();
    return user ? user->Id : "";
  }
};
