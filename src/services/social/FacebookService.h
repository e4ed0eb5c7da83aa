#pragma once

#include <functional>
#include <optional>
#include <string>

#include "framework/threading/AsyncSeries.h"
#include "meta/social/SocialService.h"
#include "sdk/social/SocialNetwork.h"
#include "services/online/ISocialSession.h"

class AuthenticationService;
class PlayerManager;

/// Logs the player in to the social network and out again, and accesses the network's data. An account can be
/// linked to the network without a session on this device. Owned by the application context. Main thread
/// only.
class FacebookService : public IAsyncInitializable, public ISocialSession {
 public:
  using Completion = ISocialService::Completion;
  using Success = ISocialService::Success;
  static constexpr const char* ApiVersion = "v2.9";

  /// All arguments must outlive this object.
  FacebookService(SocialNetwork& network, PlayerManager& player, AuthenticationService& accounts)
      : _network(network), _player(player), _accounts(accounts) {}

  void AsyncInitialize(Completion callback) override;

  // Session of the network on this device. Without one, the token and the user id are empty.
  std::string AccessToken() const override { return Token().Text; }
  std::string UserId() const override { return Token().UserId; }
  std::string UserName() const override { return Token().Name; }
  bool SdkIsLoggedIn() const override { return _network.IsLoggedIn(); }
  void Logout() override { _network.LogOut(); }

  /// Returns whether the player's account is linked.
  bool IsConnected() const { return GetFacebookUser().has_value(); }
  std::optional<SocialUser> GetFacebookUser() const;
  /// A log-in is in progress. Regular syncs wait until it has ended.
  bool Connecting() const override { return _isConnecting; }
  void ConnectToFacebook(const std::string& entryPoint, Success callback);
  /// Requests the data about the player from the network if it is incomplete or belongs to another user.
  void SyncFacebookExtended(Completion callback);
  /// Escapes a value for a URL.
  static std::string UrlEscape(const std::string& text);
  void FeedShare(const std::string& levelNumber, const std::string& levelMode, Success callback);
  /// Calls back with the permissions granted by the player, or an empty list if the request fails.
  void GetPermissions(std::function<void(std::vector<std::string>)> callback);
  /// Calls back with people who have no linked account in the game, or with an empty list if the request
  /// fails.
  void GetInvitiableFriends(std::function<void(ISocialService::Friends)> callback);

  SocialNetwork& Network() const { return _network; }

  /// Tells the player that the invitation with which the game was started is out of date.
  std::function<void()> ShowOldInvitation;

 private:
  SocialToken Token() const { return _network.CurrentAccessToken().value_or(SocialToken()); }
  static void ReportActivation();
  void ValidatePlayerAndToken();
  /// Runs the action shortly after the player has returned to the game. Replaces an earlier action.
  void OnReturn(std::function<void()> action);

  SocialNetwork& _network;
  PlayerManager& _player;
  AuthenticationService& _accounts;
  bool _isConnecting = false;
  Subscription _onPause, _onReturn, _friendUpdates;
};
