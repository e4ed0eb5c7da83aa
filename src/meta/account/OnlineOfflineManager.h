#pragma once

#include <optional>

#include "framework/threading/MaintenanceTimer.h"

class AccountManager;

/// Keeps the player's document safe while the game runs: every few seconds it is saved when it has changed.
/// There is no server yet to bring it to. Owned by the application context.
class OnlineOfflineManager {
 public:
  static constexpr int SyncFrequencySeconds = 5;

  explicit OnlineOfflineManager(AccountManager& account) : _account(account) {}
  /// A step of the start.
  void Initialize();
  void Sync();

 private:
  AccountManager& _account;
  std::optional<MaintenanceTimer> _timer;
};
