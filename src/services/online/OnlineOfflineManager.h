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

/// Keeps the player's document safe and the same everywhere: every few seconds it is saved when it has
/// changed, and what changed since this device and the server last agreed is brought to the server, merged
/// with what other devices brought there.
///
/// One such transaction is under way at a time. It is on the disk before it is sent and stays there until the
/// server's document tells whether it arrived, so that an answer that is lost, or a game that ends, neither
/// loses nor doubles anything. Documents are copied and exchanged on the main thread and merged on a thread
/// beside it. Owned by the application context.
class OnlineOfflineManager {
 public:
  /// A test that looks at the document may want it left alone.
  static inline float SyncFrequencySeconds = 5;

  OnlineOfflineManager(AccountManager& account, KQDataStore& store, GameSparksService& backEnd);
  ~OnlineOfflineManager();

  /// A step of the start.
  void Initialize();
  /// One pass; does nothing while another one is under way.
  void Sync();
  /// Brings up all that was done until now, before another account is switched to. Answers false when the
  /// server doesn't know all in the end: what it doesn't know would be lost.
  void SyncBeforeSwitching(std::function<void(bool isAllThere)> onEnd) {
    BringUpAll(std::move(onEnd), TriesToBringUpAll);
  }
  bool IsSyncing() const { return !_pass.expired(); }

 private:
  struct Pass;
  struct Merged;
  using PassPtr = std::shared_ptr<Pass>;
  using PlayerPtr = std::shared_ptr<const PlayerData>;

  /// Each pass may be overtaken by another device, or by what the player does meanwhile.
  static constexpr int TriesToBringUpAll = 5;

  bool GameIsReady() const;
  void BringUpAll(std::function<void(bool)> onEnd, int tries);
  /// True when it saved the player. `isAsked` also makes a transaction when the server seems to know all.
  bool StartPass(bool isAsked);
  bool ShouldCreateDelta() const;
  void OnWorker(const PassPtr& pass, std::function<void()> action);
  void LoadMergeAndSend(const PassPtr& pass);
  void MergeAndSend(const PassPtr& pass);
  void SendAll(const PassPtr& pass);
  void Failed(const PassPtr& pass, const std::string& what, const std::string& error, bool mayHaveArrived);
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
  /// Lives as long as somebody still works on it.
  std::weak_ptr<Pass> _pass;
  std::unique_ptr<BackgroundThreadRunner> _worker;
};
