#pragma once

#include <memory>
#include <optional>
#include <string>

#include "framework/core/Signal.h"
#include "framework/threading/BackgroundThreadRunner.h"
#include "framework/threading/MaintenanceTimer.h"

class AccountManager;
class GameSparksService;
class KQDataStore;
class PlayerData;
class PlayerDelta;
struct OnlineError;

/// Saves the player's document regularly and keeps it in sync with the server: changes since the last sync
/// are sent as a transaction, and changes by other devices are merged.
/// Only one transaction is active at a time. It is stored on the disk before it is sent. If the response is
/// lost, the next sync checks in the server's document whether the transaction has arrived. Owned by the
/// application context.
class OnlineOfflineManager {
 public:
  /// Tests can change this to prevent automatic passes.
  static inline float SyncFrequencySeconds = 5;

  OnlineOfflineManager(AccountManager& account, KQDataStore& store, GameSparksService& backEnd);
  ~OnlineOfflineManager();

  /// Starts the regular synchronisation. Called while the game starts.
  void Initialize();
  /// Saves changes, and starts a sync pass if needed.
  void Sync();
  /// Sends all changes before switching to another account. Calls back with false if the server doesn't have
  /// everything; the missing changes would be lost.
  void SyncBeforeSwitching(std::function<void(bool isAllThere)> onEnd) {
    UploadAll(std::move(onEnd), MaxUploadAttempts);
  }
  bool IsSyncing() const { return !_pass.expired(); }
  /// Returns whether the last sync failed because the server refuses the player's document, for example
  /// because it is too long. False if the server can't be reached.
  bool IsRefused() const;

 private:
  struct Pass;
  struct Merged;
  using PassPtr = std::shared_ptr<Pass>;
  using PlayerPtr = std::shared_ptr<const PlayerData>;

  /// Maximum number of passes in `SyncBeforeSwitching`. Another one is needed if the player or another device
  /// has changed the document meanwhile.
  static constexpr int MaxUploadAttempts = 5;

  bool GameIsReady() const;
  void UploadAll(std::function<void(bool)> onEnd, int tries);
  /// Called for each automatic pass. Returns true if it has to be skipped, because earlier ones have failed.
  bool IsPausing();
  /// Returns true if it has saved the player. isAsked: creates a transaction even if the server seems to be
  /// up to date.
  bool StartPass(bool isAsked);
  bool ShouldCreateDelta() const;
  void OnWorker(const PassPtr& pass, std::function<void()> action);
  void LoadMergeAndSend(const PassPtr& pass);
  void MergeAndSend(const PassPtr& pass);
  void SendAll(const PassPtr& pass);
  /// The server has stored this document.
  void Accepted(const PassPtr& pass, const PlayerPtr& onServer);
  /// mayHaveArrived: the transaction may have reached the server, now or earlier.
  void Failed(const PassPtr& pass, const std::string& what, const OnlineError& error, bool mayHaveArrived);
  void TakeOver(const PassPtr& pass, const PlayerPtr& onServer, int tries);
  void SwitchTo(const PassPtr& pass, Merged merged, const PlayerPtr& onServer);
  void RefreshPlayerDataForChangedUser();
  void RefreshAccountDataForChangedUser();
  void PlayerUpdatedEventHandler(const std::shared_ptr<PlayerData>& newData);
  static void Report(const char* step);

  AccountManager& _account;
  KQDataStore& _store;
  GameSparksService& _backEnd;
  std::optional<MaintenanceTimer> _timer;
  std::vector<Subscription> _subscriptions;
  /// Valid while the pass is running.
  std::weak_ptr<Pass> _pass;
  /// Number of passes that have failed in succession, and of those to skip until the next attempt.
  int _failures = 0, _passesToSkip = 0;
  bool _isRefused = false;
  /// Reason for the last refusal, and how often the server has repeated it since the last successful sync.
  std::string _refusal;
  int _refusals = 0;
  std::unique_ptr<BackgroundThreadRunner> _worker;
};
