#pragma once

#include "context/StartSteps.h"

class AccountManager;
class GameSparksService;
class PlayerData;

/// After a log-in: checks that the local player belongs to the account, and then runs `Steps`. Owned by the
/// application context.
class PlayerInitializer : public IAsyncInitializable {
 public:
  PlayerInitializer(AccountManager& account, GameSparksService& backEnd)
      : _account(account), _backEnd(backEnd) {}

  /// Actions of other modules after a log-in, which are added when the services are created. They run in this
  /// order: "GDPRManager::Consent", "SocialNetwork::JoinCircle", "InboxService::Sync",
  /// "FacebookService::SyncFacebookExtended", "PlayerFriendsManager::RefreshFriendsData",
  /// "GooglePlayService::AuthenticateAgain".
  StartSteps Steps;

  void AsyncInitialize(std::function<void()> callback) override { InitFlow(std::move(callback)); }
  void InitFlow(std::function<void()> callback);
  /// Adapts or replaces the local document if it doesn't belong to the logged-in account. If that isn't
  /// possible, the next sync tries again.
  void VerifyPlayer(std::function<void()> callback);

 private:
  void InitOnlinePlayer(std::function<void()> callback);
  void HandleMismatchingLocalData();
  /// Deletes replaced players whose data was deleted on another device. A log-in can't tell, since this
  /// device can't log in to their accounts any more.
  void CheckReplacedPlayers();

  AccountManager& _account;
  GameSparksService& _backEnd;
};
