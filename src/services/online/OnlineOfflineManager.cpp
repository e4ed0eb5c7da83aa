#include "services/online/OnlineOfflineManager.h"

#include "context/Debugging.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/profiles/DescribedValues.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "framework/threading/TaskQueue.h"
#include "framework/threading/ThreadUtil.h"
#include "meta/account/AccountManager.h"
#include "meta/account/KQDataStore.h"
#include "meta/account/PlayerDeltaMerge.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "services/online/AuthenticationService.h"
#include "services/online/GameSparksService.h"
#include "services/online/ISocialSession.h"
#include "services/online/PlayerInitializer.h"

namespace {

const Logger logger("OnlineOfflineManager");

using Debugging = KQConstants::Debugging;

constexpr int64_t SlowConnectionMilliseconds = 15000;
/// Maximum number of merges that are discarded because the player's data has changed meanwhile.
constexpr int MaxTakeOverAttempts = 5;
/// Each failure doubles the time until the next attempt, up to ten minutes.
constexpr int MaxCountedFailures = 7;

}  // namespace

/// State of a sync pass. The documents are immutable.
struct OnlineOfflineManager::Pass {
  std::string DeviceId;
  PlayerDelta Transaction;
  PlayerPtr Remote;
  std::optional<std::string> RemoteRaw;
  /// Retry: another pass may succeed at once.
  enum class Ends { Failed, Retry, Done } End = Ends::Failed;
  std::function<void(Ends)> OnEnd;

  ~Pass() {
    if (OnEnd) ThreadUtil::ExecuteOnMainThread([onEnd = std::move(OnEnd), end = End] { onEnd(end); });
  }
};

/// Result of a merge: the player's new document.
struct OnlineOfflineManager::Merged {
  std::shared_ptr<PlayerData> Player;
  /// For the save file.
  PlayerPtr Copy;
  /// The result differs from the device's document.
  bool IsNew = false;
};

OnlineOfflineManager::OnlineOfflineManager(AccountManager& account, KQDataStore& store,
                                           GameSparksService& backEnd)
    : _account(account),
      _store(store),
      _backEnd(backEnd),
      _worker(std::make_unique<BackgroundThreadRunner>("OnlineOfflineWorker")) {}

OnlineOfflineManager::~OnlineOfflineManager() = default;

void OnlineOfflineManager::Report(const char* step) {
  logger.Trace("Online Service | {0} ({1})", step,
               static_cast<double>(ApplicationLifecycle::GetElapsed()) / 1000);
}

void OnlineOfflineManager::Initialize() {
  if (Debugging::IsUsingPersistantOption(Debugging::DisableOnlineOffline)) return;
  RefreshPlayerDataForChangedUser();
  RefreshAccountDataForChangedUser();
  if (_backEnd.IsLoggedIn() && !_account.RemotePlayerData) {
    _backEnd.Documents.LoadPlayer(
        [this](PlayerPtr player, const auto&) {
          _account.RemotePlayerData = std::move(player);
          // A server that was restored from a backup may lack the document.
          const bool isMissing = !_account.RemotePlayerData && !_account.AccountData.PendingTransaction;
          if (isMissing && _account.PlayerData->gameSparksId == _backEnd.UserId())
            _account.MakePendingTransaction();
        },
        nullptr);
  }
  _timer.emplace(SyncFrequencySeconds, [this] { Sync(); });
  _subscriptions.clear();
  _subscriptions.push_back(_backEnd.PlayerUpdatedEvent.Listen(
      [this](const std::shared_ptr<PlayerData>& player) { PlayerUpdatedEventHandler(player); }));
  _subscriptions.push_back(
      _backEnd.GameSparksIdChangedEvent.Listen([this] { RefreshAccountDataForChangedUser(); }));
  _subscriptions.push_back(
      _backEnd.QuillbayIdChangedEvent.Listen([this] { RefreshPlayerDataForChangedUser(); }));
}

// Changes of the player

void OnlineOfflineManager::RefreshPlayerDataForChangedUser() {
  const std::string player = _account.PlayerData->gameSparksId.value_or("");
  if (!_account.CachedPlayerData) {
    logger.Warn("new cache. player={0}", player);
  } else if (_account.CachedPlayerData->gameSparksId != _account.PlayerData->gameSparksId) {
    logger.Warn("switching cache. player={0} cache={1}", player,
                _account.CachedPlayerData->gameSparksId.value_or(""));
  } else {
    return;
  }
  _account.CachedPlayerData = _account.PlayerData->Copy();
}

void OnlineOfflineManager::RefreshAccountDataForChangedUser() {
  const std::string user = _backEnd.UserId();
  // Without a logged-in user, there is no account to compare the data with.
  if (!user.empty()) {
    std::optional<PlayerDelta>& pending = _account.AccountData.PendingTransaction;
    const auto isOthers = [&](const PlayerPtr& player) {
      return player && player->gameSparksId != user &&
             player->gameSparksId != AccountManager::OfflinePlayerId;
    };
    if (pending && isOthers(pending->Local)) pending.reset();
    if (isOthers(_account.RemotePlayerData)) _account.RemotePlayerData = nullptr;
    if (_account.IsOfflinePlayer()) _account.SetGameSparksId(user);
  }
  _account.Save(false);
}

void OnlineOfflineManager::PlayerUpdatedEventHandler(const std::shared_ptr<PlayerData>& newData) {
  if (!newData) return;
  if (newData->gameSparksId != _backEnd.UserId()) return logger.Error("mismatching player ids");
  _account.RemotePlayerData = newData;
}

// Sync pass

bool OnlineOfflineManager::GameIsReady() const {
  const auto* readiness = Services::Get<IGameReadiness>();
  return (!readiness || readiness->GameIsReady()) && !Services::Need<ISocialSession>().Connecting() &&
         _account.PlayerData && !_account.PlayerData->gameSparksId.value_or("").empty();
}

bool OnlineOfflineManager::ShouldCreateDelta() const {
  if (_account.AccountData.PendingTransaction || !_account.PlayerData || !_account.CachedPlayerData)
    return false;
  return !_account.PlayerData->IsEqual(_account.CachedPlayerData.get()) ||
         (_account.RemotePlayerData && !_account.PlayerData->IsEqual(_account.RemotePlayerData.get()));
}

void OnlineOfflineManager::Sync() {
  if (Debugging::IsUsingPersistantOption(Debugging::DisableSyncOption) || !GameIsReady()) return;
  const bool isSwitching = Services::Need<AuthenticationService>().IsSwitchingAccount();
  // If StartPass has created a transaction, it has also saved everything.
  if ((!isSwitching && !IsPausing() && StartPass(false)) || !_account.ShouldSave()) return;
  Report("Will save to disk");
  _account.Save(false);
  Report("Did save to disk");
}

bool OnlineOfflineManager::IsRefused() const {
  return _isRefused && _backEnd.Available();
}

/// A service that refuses the document may do so for ever, and each pass loads the document and may send it.
bool OnlineOfflineManager::IsPausing() {
  if (!_backEnd.Available()) _failures = _passesToSkip = 0;
  if (_passesToSkip == 0) return false;
  --_passesToSkip;
  return true;
}

void OnlineOfflineManager::UploadAll(std::function<void(bool)> onEnd, int tries) {
  if (!IsSyncing()) StartPass(true);
  const PassPtr pass = _pass.lock();
  if (!pass) return ThreadUtil::ExecuteOnMainThread([onEnd] { onEnd(false); });
  pass->OnEnd = [=, this, before = std::move(pass->OnEnd)](Pass::Ends end) {
    SafeInvoke(before, end);
    const bool isAllThere = _account.PlayerData->IsEqual(_account.CachedPlayerData.get());
    if (end == Pass::Ends::Done && isAllThere) return onEnd(true);
    if (end == Pass::Ends::Failed || tries == 1) return onEnd(false);
    UploadAll(onEnd, tries - 1);
  };
}

bool OnlineOfflineManager::StartPass(bool isAsked) {
  if (!_backEnd.Available() || !_backEnd.IsLoggedIn() || IsSyncing()) return false;
  if (_account.PlayerData->gameSparksId != _backEnd.UserId()) {
    const auto pass = std::make_shared<Pass>();
    _pass = pass;
    Services::Need<PlayerInitializer>().VerifyPlayer([this, pass] {
      if (_account.PlayerData->gameSparksId == _backEnd.UserId()) pass->End = Pass::Ends::Retry;
    });
    return false;
  }
  std::optional<PlayerDelta>& pending = _account.AccountData.PendingTransaction;
  if (pending && !pending->IsValid()) {
    Report("Pending transaction was invalid.");
    pending.reset();
  }
  const bool isNew = ShouldCreateDelta() || (isAsked && !pending);
  if (isNew) {
    Report("Will create pending transaction");
    _account.MakePendingTransaction();
    Report("Did create pending transaction");
  }
  if (!pending) return false;
  const auto pass = std::make_shared<Pass>();
  _pass = pass;
  pass->DeviceId = _account.AccountData.DeviceId;
  pass->Transaction = *pending;
  // Counts as failed until it is done. No pause after the first failure, which is usually a change by another
  // device.
  _passesToSkip = (1 << _failures) - 1;
  _failures = std::min(_failures + 1, MaxCountedFailures);
  LoadMergeAndSend(pass);
  return isNew;
}

void OnlineOfflineManager::OnWorker(const PassPtr& pass, std::function<void()> action) {
  auto enqueue = [this, pass, action = std::move(action)] { _worker->Enqueue(action); };
  if (Debugging::IsUsingPersistantOption(Debugging::EnableSlowConnection)) {
    ThreadUtil::OneShotTimer(std::move(enqueue), SlowConnectionMilliseconds);
  } else {
    enqueue();
  }
}

void OnlineOfflineManager::LoadMergeAndSend(const PassPtr& pass) {
  Report("Loading player for upcoming sync.");
  _backEnd.Documents.LoadPlayer(
      [this, pass](PlayerPtr player, std::optional<std::string> raw) {
        if (player && player->gameSparksId != _backEnd.UserId()) {
          return Failed(pass, "Failed to load player for upcoming sync", {"mismatching player ids", true},
                        true);
        }
        _account.RemotePlayerData = pass->Remote = std::move(player);
        pass->RemoteRaw = std::move(raw);
        OnWorker(pass, [this, pass] { MergeAndSend(pass); });
      },
      [this, pass](const OnlineError& error) {
        // It is still unknown whether an earlier attempt has arrived.
        Failed(pass, "Failed to load player for upcoming sync", error, true);
      });
}

void OnlineOfflineManager::MergeAndSend(const PassPtr& pass) {
  Report("Successfully loaded player for upcoming sync");
  const PlayerDelta& transaction = pass->Transaction;
  // Stores the transaction before sending it. Otherwise, after a restart, its changes would be sent again as
  // a different transaction.
  if (!_store.WritePendingData()) return logger.Warn("a transaction waits until it can be kept");
  if (!pass->Remote) return SendAll(pass);
  const PlayerDeltaMerge merge(*transaction.Local, *transaction.Cached, *pass->Remote);
  if (merge.HasArrived(transaction.Id)) {
    Report("Server has already received this transaction");
    return TakeOver(pass, pass->Remote, MaxTakeOverAttempts);
  }
  const auto merged = merge.Merge();
  if (!merge.HasUnsentChanges(*merged)) {
    Report("Server would be the same as the new transaction");
    return TakeOver(pass, merged, MaxTakeOverAttempts);
  }
  Report("Sending patch of transaction to server");
  PlayerDeltaMerge::Sign(*merged, pass->DeviceId, transaction.Id);
  _backEnd.Documents.PatchPlayer(
      merged, *pass->RemoteRaw,
      [this, pass, merged] {
        Report("Successfully sent patch to the server");
        Accepted(pass, merged);
      },
      [this, pass](const OnlineError& error) {
        Failed(pass, "Failed to send patch to the server", error, error.MayHaveArrived);
      },
      false);
}

void OnlineOfflineManager::SendAll(const PassPtr& pass) {
  Report("Player does not have server data, so forcing current data onto server");
  const PlayerDelta& transaction = pass->Transaction;
  const auto all = transaction.Local->Copy();
  all->gameSparksId = _backEnd.UserId();
  PlayerDeltaMerge::Sign(*all, pass->DeviceId, transaction.Id);
  // Not forced, because another device may have created a document meanwhile.
  _backEnd.Documents.SavePlayer(
      all,
      [this, pass, all] {
        Report("Server has been replaced with client data");
        Accepted(pass, all);
      },
      [this, pass](const OnlineError& error) {
        Services::Need<AuthenticationService>().CheckForDeletedPlayer(error);
        Failed(pass, "Failed to send player to the server", error, error.MayHaveArrived);
      },
      false);
}

void OnlineOfflineManager::Accepted(const PassPtr& pass, const PlayerPtr& onServer) {
  // Set before the merge, during which another device may change the server's document again.
  if (onServer->gameSparksId == _backEnd.UserId()) _account.RemotePlayerData = onServer;
  TakeOver(pass, onServer, MaxTakeOverAttempts);
}

void OnlineOfflineManager::Failed(const PassPtr& pass, const std::string& what, const OnlineError& error,
                                  bool mayHaveArrived) {
  logger.Warn("{0}: {1}", what, error.Text);
  // The next pass merges the changes of another device, and an ended session is followed by a log-in.
  const bool isOutdated = error.Text.find(ServiceProtocol::OutdatedError) != std::string::npos;
  const bool isRefusal =
      !error.MayHaveArrived && !isOutdated && _backEnd.Available() && _backEnd.IsLoggedIn();
  // A single refusal doesn't count: the server's document may have been replaced during this pass.
  if (isRefusal) _refusals = error.Text == std::exchange(_refusal, error.Text) ? _refusals + 1 : 1;
  _isRefused = isRefusal && _refusals > 1;
  if (_isRefused && _refusals == 2)
    logger.Error("the server doesn't store the player's progress: {0}", error.Text);
  if (mayHaveArrived) return;
  if (!_isRefused) pass->End = Pass::Ends::Retry;
  _account.AccountData.PendingTransaction.reset();
}

// Merges the player's changes since the transaction into the server's document. Uses copies on another
// thread, and starts again if the player's data has changed meanwhile. The last attempt runs on the main
// thread.
void OnlineOfflineManager::TakeOver(const PassPtr& pass, const PlayerPtr& onServer, int tries) {
  TaskQueue::AddTask([=, this] {
    _account.UpdateShare();
    const PlayerPtr local = _account.PlayerData->Copy();
    const auto merge = [=]() -> Merged {
      const auto merged = PlayerDeltaMerge(*local, *pass->Transaction.Local, *onServer).Merge();
      return {merged, merged->Copy(), !merged->IsEqual(local.get())};
    };
    if (tries == 0) return SwitchTo(pass, merge(), onServer);
    _worker->Enqueue([=, this] {
      TaskQueue::AddTask([=, this, merged = merge()]() mutable {
        if (!DescribedValues::IsLikeCopy(*_account.PlayerData, *local))
          return TakeOver(pass, onServer, tries - 1);
        SwitchTo(pass, std::move(merged), onServer);
      });
    });
  });
}

void OnlineOfflineManager::SwitchTo(const PassPtr& pass, Merged merged, const PlayerPtr& onServer) {
  const std::shared_ptr<PlayerData> before = _account.PlayerData;
  // Another user has logged in meanwhile.
  if (before->gameSparksId != merged.Player->gameSparksId) return;
  merged.Player->MissionSave = before->MissionSave;
  _account.AccountData.PendingTransaction.reset();
  _account.SwitchPlayer(std::move(merged.Player), onServer, std::move(merged.Copy));
  auto& player = Services::Need<PlayerManager>();
  player.LivesModule.CalculateTimeRemaining();
  if (merged.IsNew) player.NotifyListenersSomethingAboutThePlayerChanged();
  pass->End = Pass::Ends::Done;
  _failures = _passesToSkip = 0;
  _isRefused = false;
  _refusals = 0;
  Report("Active player has been merged with new server data");
}
