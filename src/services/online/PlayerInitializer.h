#pragma once

#include "context/StartSteps.h"

class AccountManager;
class GameSparksService;
class PlayerData;

/// Once somebody is logged in to the back end: makes sure that the player who is played with is theirs, and
/// refreshes what comes from other players. Owned by the application context.
class PlayerInitializer : public IAsyncInitializable {
 public:
  PlayerInitializer(AccountManager& account, GameSparksService& backEnd)
      : _account(account), _backEnd(backEnd) {}

  /// What others do for a player who has just come online; each room adds its own while the services are
  /// made: "GDPRManager::Consent", "InboxService::Sync", "FacebookService::SyncFacebookExtended" and
  /// "PlayerFriendsManager::RefreshFriendsData", done in this order.
  StartSteps Steps;

  void AsyncInitialize(std::function<void()> callback) override { InitFlow(std::move(callback)); }
  void InitFlow(std::function<void()> callback);
  /// The document on this device is the one of the account that is logged in, or is made so.
  void VerifyPlayer(std::function<void()> callback);

 private:
  void InitOnlinePlayer(std::function<void()> callback);
  void HandleMismatchingLocalData();

  AccountManager& _account;
  GameSparksService& _backEnd;
};
