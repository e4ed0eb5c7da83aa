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

/// Logs the player in to the social network and out again, and reads and writes what the network knows of
/// them. That the account is linked there and that this device holds a session are two things. Owned by the
/// application context. Main thread only.
class FacebookService : public IAsyncInitializable, public ISocialSession {
 public:
  using Completion = ISocialService::Completion;
  using Success = ISocialService::Success;
  static constexpr const char* ApiVersion = "v2.9";

  /// All must outlive it.
  FacebookService(SocialNetwork& network, PlayerManager& player, AuthenticationService& accounts)
      : _network(network), _player(player), _accounts(accounts) {}

  void AsyncInitialize(Completion callback) override;

  // The network's session on this device; empty without one.
  std::string AccessToken() const override { return Token().Text; }
  std::string UserId() const override { return Token().UserId; }
  bool SdkIsLoggedIn() const override { return _network.IsLoggedIn(); }
  void Logout() override { _network.LogOut(); }

  /// The player's account is linked.
  bool IsConnected() const { return GetFacebookUser().has_value(); }
  std::optional<SocialUser> GetFacebookUser() const;
  /// A log-in runs. The player's document must not be exchanged meanwhile.
  bool Connecting() const override { return _isConnecting; }
  void ConnectToFacebook(const std::string& entryPoint, Success callback);
  /// Reads what the network tells about the player.
  void SyncFacebookExtended(Completion callback);
  /// For a value in the link of a page.
  static std::string UrlEscape(const std::string& text);
  void FeedShare(const std::string& levelNumber, const std::string& levelMode, Success callback);
  /// What the player lets the game read; empty when that can't be learned.
  void GetPermissions(std::function<void(std::vector<std::string>)> callback);
  /// Who is known to the network but doesn't play.
  void GetInvitiableFriends(std::function<void(ISocialService::Friends)> callback);

  SocialNetwork& Network() const { return _network; }

 private:
  SocialToken Token() const { return _network.CurrentAccessToken().value_or(SocialToken()); }
  static void ReportActivation();
  void ValidatePlayerAndToken();
  /// When the player comes back from elsewhere and no answer came. Takes the place of an earlier one.
  void OnReturn(std::function<void()> action);

  SocialNetwork& _network;
  PlayerManager& _player;
  AuthenticationService& _accounts;
  bool _isConnecting = false;
  Subscription _onPause, _onReturn;
};
