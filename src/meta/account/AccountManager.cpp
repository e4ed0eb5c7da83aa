#include "meta/account/AccountManager.h"

#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/threading/BackgroundThreadRunner.h"
#include "framework/threading/TaskQueue.h"
#include "framework/values/Guid.h"
#include "meta/account/KQDataStore.h"
#include "meta/account/PlayerDataStore.h"
#include "meta/player/PlayerData.h"

namespace {
const Logger logger("AccountManager");
}

struct AccountManager::Documents {
  std::shared_ptr<::PlayerData> Player, Cache;
  ::AccountData Account;
};

AccountManager::AccountManager(KQDataStore& store, std::shared_ptr<BackgroundThreadRunner> asyncThread,
                               std::function<std::string()> findDeviceId)
    : _store(store), _asyncThread(std::move(asyncThread)), _findDeviceId(std::move(findDeviceId)) {}

void AccountManager::Initialize(std::function<void()> callback) {
  LogDataLoadingErrors();
  auto load = [this, callback = std::move(callback)] {
    auto documents = std::make_shared<Documents>(Load());
    TaskQueue::AddTask([this, callback, documents] {
      Place(std::move(*documents));
      SafeInvoke(callback);
    });
  };
  if (_asyncThread) {
    _asyncThread->Enqueue(std::move(load));
  } else {
    load();
  }
}

void AccountManager::LogDataLoadingErrors() {
  const std::string error = _store.LastSeenError();
  if (error.empty()) return;
  const char* code = _store.IsEmpty() ? "Data Store Failed To Load" : "Data Store Used Fallback To Load";
  logger.Warn("{}: {}", code, error);
  KQDataStore::ReportError(code, error);
  _store.SetLastSeenError("");
}

AccountManager::Documents AccountManager::Load() const {
  PlayerDataStore players(_store);
  Documents loaded{players.LoadPlayer(), players.LoadCachedPlayer(), {}};
  if (!loaded.Player) {
    logger.Warn("making temp player");
    loaded.Player = std::make_shared<::PlayerData>();
    loaded.Player->gameSparksId = TempPlayerId;
    loaded.Cache = nullptr;
  }
  if (!loaded.Cache) loaded.Cache = loaded.Player->Copy();

  if (_store.Contains(AccountDataKey)) {
    auto account = JsonHelper::DeserializeObject<::AccountData>(_store.Get(AccountDataKey, ""));
    if (account) loaded.Account = std::move(*account);
    loaded.Account.InstantReplayQueue.SetMaxQueue(5);
    loaded.Account.ClientLogQueue.SetMaxQueue(50);
  }
  return loaded;
}

void AccountManager::Place(Documents documents) {
  PlayerData = std::move(documents.Player);
  CachedPlayerData = std::move(documents.Cache);
  AccountData = std::move(documents.Account);
  _isSavedInLevel = AccountData.PlayerCurrentlyInLevelSession;
  // Two devices without an id would take each other's changes for their own.
  if (AccountData.DeviceId.empty() && _findDeviceId) AccountData.DeviceId = _findDeviceId();
  if (AccountData.DeviceId.empty()) AccountData.DeviceId = MakeGuid();
  _initialized = true;
  _store.MarkAllowedToSave();
}

void AccountManager::NewPlayer() {
  // The server would give the id of who is logged in.
  const std::string id = OfflinePlayerId;
  logger.Warn("making new player newId={0}", id);
  SwitchPlayer(MakeNewPlayer(id), nullptr);
}

void AccountManager::SwitchPlayer(std::shared_ptr<::PlayerData> newPlayer, const ::PlayerData* cache) {
  PlayerData = std::move(newPlayer);
  CachedPlayerData = (cache ? *cache : *PlayerData).Copy();
  Save(false);
  const std::string id = PlayerData->QuillbayId.value_or("");
  if (id == std::exchange(_lastQuillbayId, id)) return;
  TaskQueue::AddTask([this] { PlayerSwitched(); });
}

void AccountManager::Save(bool forceMainThread) {
  if (!_initialized) return;
  PlayerDataStore players(_store);
  _savedPlayer = PlayerData->Copy();
  players.SavePlayer(_savedPlayer, forceMainThread);
  if (CachedPlayerData != std::exchange(_savedCache, CachedPlayerData)) {
    players.SaveCachedPlayer(CachedPlayerData, forceMainThread);
  }
  _isSavedInLevel = AccountData.PlayerCurrentlyInLevelSession;
  auto account = std::make_shared<::AccountData>(AccountData);
  // A copy of its own: this one is still written to.
  if (auto& started = account->StartedPlaythrough)
    started = std::make_shared<ReplayLocationProfile>(*started);
  _store.SetPending(AccountDataKey, std::move(account), forceMainThread);
}

void AccountManager::SaveNow() {
  Save(true);
  _store.WritePendingData();
}

bool AccountManager::ShouldSave() const {
  return _initialized && (!_savedPlayer || _isSavedInLevel != AccountData.PlayerCurrentlyInLevelSession ||
                          !PlayerData->IsEqual(_savedPlayer.get()));
}

void AccountManager::SetGameSparksId(const std::string& id) {
  PlayerData->gameSparksId = id;
  auto cache = CachedPlayerData->Copy();
  cache->gameSparksId = id;
  CachedPlayerData = std::move(cache);
  Save(false);
}

bool AccountManager::IsTempPlayer() const {
  return PlayerData && PlayerData->gameSparksId == TempPlayerId;
}

bool AccountManager::IsOfflinePlayer() const {
  return PlayerData && PlayerData->gameSparksId == OfflinePlayerId;
}
