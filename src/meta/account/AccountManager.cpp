/*
 * Loads the player's documents from the save file, holds them while the game runs and hands copies
 * back to the store. Initialize reads them, on the background thread if there is one, and Place
 * installs them from the task queue; until then Save does nothing. NewPlayer, SwitchAccount,
 * StartInAccount and AddChanges all end in SwitchPlayer, which replaces the player together with
 * the merge base. Stage then queues the documents for the file, and remembers what it queued so
 * that later calls can tell what has changed.
 */
#include "meta/account/AccountManager.h"

#include <algorithm>

#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/network/HttpClient.h"
#include "framework/profiles/DescribedValues.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/threading/BackgroundThreadRunner.h"
#include "framework/threading/TaskQueue.h"
#include "framework/values/Guid.h"
#include "meta/account/KQDataStore.h"
#include "meta/account/PlayerDataStore.h"
#include "meta/account/PlayerDeltaMerge.h"
#include "meta/player/PlayerData.h"

namespace {

const Logger logger("AccountManager");

/// A document can have several hundred kilobytes, which each save writes again.
constexpr size_t MaxReplacedPlayers = 8;

/// Ranks replaced players by how much would be lost without them.
int GetValue(const ReplacedPlayer& player) {
  // Tested first, because the comparison below dereferences both documents. Invalid entries are
  // the first to be dropped.
  if (!player.IsValid()) return 0;
  // The server may have another address, where the device's own game is unknown.
  if (player.IsOwnGame()) return 3;
  // Equal documents mean that nothing is unsent, so less is lost than with a player who has
  // changes of their own.
  return player.Local->IsEqual(player.Cached.get()) ? 1 : 2;
}

}  // namespace

// Everything that loading produces, passed on as a whole, so that the loading thread doesn't touch
// the manager's members.
struct AccountManager::Documents {
  std::shared_ptr<::PlayerData> Player, Cache;
  ::AccountData Account;
  ReplacedPlayersData Replaced;
};

AccountManager::AccountManager(KQDataStore& store, std::shared_ptr<BackgroundThreadRunner> asyncThread,
                               std::function<std::string()> findDeviceId)
    : _store(store), _asyncThread(std::move(asyncThread)), _findDeviceId(std::move(findDeviceId)) {}

void AccountManager::Initialize(std::function<void()> callback) {
  LogDataLoadingErrors();
  auto load = [this, callback = std::move(callback)] {
    auto documents = std::make_shared<Documents>(Load());
    // Placing goes through the task queue with and without a thread. The callback comes after it,
    // so it already finds the loaded player.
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
  // An empty store means that nothing could be read at all; otherwise the data came from a
  // fallback.
  const char* code = _store.IsEmpty() ? "Data Store Failed To Load" : "Data Store Used Fallback To Load";
  logger.Warn("{}: {}", code, error);
  KQDataStore::ReportError(code, error);
  _store.SetLastSeenError("");
}

AccountManager::Documents AccountManager::Load() const {
  PlayerDataStore players(_store);
  Documents loaded{players.LoadPlayer(), players.LoadCachedPlayer(), {}, {}};
  if (!loaded.Player) {
    logger.Warn("making temp player");
    loaded.Player = std::make_shared<::PlayerData>();
    loaded.Player->gameSparksId = TempPlayerId;
    // Without its player, a cached document would be the merge base of somebody else.
    loaded.Cache = nullptr;
  }
  if (loaded.Cache) {
    loaded.Cache->ShareRecords(*loaded.Player);
  } else {
    // With a copy as the base, the player counts as having no unsent changes.
    loaded.Cache = loaded.Player->Copy();
  }

  if (_store.Contains(AccountDataKey)) {
    auto account = JsonHelper::DeserializeObject<::AccountData>(_store.Get(AccountDataKey, ""));
    if (account) loaded.Account = std::move(*account);
    // The limits aren't stored with the queues, so they are set again after loading. This also
    // trims: of 60 stored client logs, the 10 oldest are removed.
    loaded.Account.InstantReplayQueue.SetMaxQueue(5);
    loaded.Account.ClientLogQueue.SetMaxQueue(50);
  }
  if (_store.Contains(ReplacedPlayersKey)) {
    auto replaced = JsonHelper::DeserializeObject<ReplacedPlayersData>(_store.Get(ReplacedPlayersKey, ""));
    if (replaced) loaded.Replaced = std::move(*replaced);
  }
  return loaded;
}

void AccountManager::Place(Documents documents) {
  PlayerData = std::move(documents.Player);
  CachedPlayerData = std::move(documents.Cache);
  AccountData = std::move(documents.Account);
  ReplacedPlayers = std::move(documents.Replaced);
  _isSavedInLevel = AccountData.PlayerCurrentlyInLevelSession;
  // Without an id, two devices would mistake each other's changes for their own.
  if (AccountData.DeviceId.empty() && _findDeviceId) AccountData.DeviceId = _findDeviceId();
  if (AccountData.DeviceId.empty()) AccountData.DeviceId = MakeGuid();
  // Both switches come after the documents are in place. Earlier, a save could replace the stored
  // player with the empty one from before loading.
  _initialized = true;
  _store.MarkAllowedToSave();
  logger.Debug("AccountManager.Initialize gamesparksId={0} facebookId={1}",
               PlayerData->gameSparksId.value_or(""), PlayerData->facebookId.value_or(""));
}

void AccountManager::NewPlayer() {
  // This id is only for a newly made player; a game that TakeOwnGame returns isn't given it.
  std::string id = GetServerUserId ? GetServerUserId() : "";
  if (id.empty()) id = OfflinePlayerId;
  logger.Warn("making new player newId={0}", id);
  // After the deletion of a person's data, the device returns to its own game. It keeps the id of its
  // account: an offline player would be merged into the device's account on the server, which may have
  // another game.
  std::shared_ptr<::PlayerData> player = TakeOwnGame();
  SwitchPlayer(player ? std::move(player) : MakeNewPlayer(id), nullptr);
}

std::shared_ptr<::PlayerData> AccountManager::TakeOwnGame() {
  std::vector<ReplacedPlayer>& replaced = ReplacedPlayers.Players;
  // The latest is the last.
  const auto own = std::find_if(replaced.rbegin(), replaced.rend(),
                                [](const ReplacedPlayer& player) { return player.IsOwnGame(); });
  if (own == replaced.rend()) return FindEarlierGame ? FindEarlierGame() : nullptr;
  // Copied before the entry is erased, which invalidates the iterator.
  const auto player = own->Local->Copy();
  // Revisions of different accounts can't be compared.
  player->Revision = 0;
  // A reverse iterator's base is one element further on. If the own game has index 1, own.base()
  // is index 2, and only the base of the next one is index 1.
  replaced.erase(std::next(own).base());
  return player;
}

void AccountManager::SwitchPlayer(std::shared_ptr<::PlayerData> newPlayer,
                                  std::shared_ptr<const ::PlayerData> cache,
                                  std::shared_ptr<const ::PlayerData> copy) {
  const std::string before = PlayerData ? PlayerData->QuillbayId.value_or("") : "";
  // Coming from a player without an id doesn't count as a change of person, but going from a known
  // player to one without an id does.
  const bool isOther = !before.empty() && before != newPlayer->QuillbayId;
  if (isOther) AccountData.ForgetPlayer();
  // Compares the server accounts, not the persons: the same person in another account also begins
  // a new run.
  const bool isLeft = PlayerData && PlayerData->gameSparksId != newPlayer->gameSparksId;
  if (isLeft || !cache) AccountData.BeginRun();
  AccountData.UpdateShare(*newPlayer);
  // Empties newPlayer, so everything that needs the old and the new player together has to happen
  // above.
  PlayerData = std::move(newPlayer);
  // Listeners already see the new player here, but still the previous CachedPlayerData.
  if (isOther) PlayerLeft();
  CachedPlayerData = cache ? std::move(cache) : PlayerData->Copy();
  if (_initialized) Stage(copy ? std::move(copy) : PlayerData->Copy(), false);
  const std::string id = PlayerData->QuillbayId.value_or("");
  // Stores the new id and compares it with the previous one in one step. Going from "a" to "b"
  // queues the signal; a further switch to another document of "b" doesn't.
  if (id == std::exchange(_lastQuillbayId, id)) return;
  TaskQueue::AddTask([this] { PlayerSwitched(); });
}

void AccountManager::KeepCurrentPlayer() {
  std::vector<ReplacedPlayer>& replaced = ReplacedPlayers.Players;
  // Must come before the copy, or the kept document would lack the latest goods.
  UpdateShare();
  const std::shared_ptr<const ::PlayerData> local = PlayerData->Copy();
  const bool isSent = DescribedValues::AreEqual(*local, *CachedPlayerData);
  // If nothing is unsent, both fields share one document, which GetValue later ranks as 1.
  replaced.emplace_back(MakeGuid(), isSent ? local : CachedPlayerData, local);
  for (const GameSparksCredentials& known : AccountData.Credentials) {
    if (known.Username == PlayerData->gameSparksId) replaced.back().Credentials = known;
  }
  // The oldest of those with the lowest value.
  if (replaced.size() > MaxReplacedPlayers) replaced.erase(std::ranges::min_element(replaced, {}, GetValue));
}

void AccountManager::SwitchAccount(std::shared_ptr<::PlayerData> onServer, bool keepCurrent) {
  // Comes before the search, so if the current player has the same QuillbayId as the server's
  // document, its entry can be found and merged below.
  if (keepCurrent) KeepCurrentPlayer();
  std::vector<ReplacedPlayer>& replaced = ReplacedPlayers.Players;
  const auto returned = std::ranges::find_if(replaced, [&](const ReplacedPlayer& player) {
    return player.IsValid() && player.Local->QuillbayId == onServer->QuillbayId;
  });
  if (returned == replaced.end()) return SwitchPlayer(std::move(onServer), nullptr);
  const auto cached = returned->Cached->Copy();
  // Revisions of different accounts can't be compared.
  if (cached->gameSparksId != onServer->gameSparksId) cached->Revision = 0;
  // Applies what changed between the cached and the local document to the server's version. The
  // account ids are then taken from the server, whatever the merge chose.
  const auto merged = PlayerDeltaMerge(*returned->Local, *cached, *onServer).Merge();
  merged->gameSparksId = onServer->gameSparksId;
  merged->facebookId = onServer->facebookId;
  // Erased before the switch, because SwitchPlayer stages the list of replaced players too.
  replaced.erase(returned);
  // The server's version becomes the base, so the merged changes count as unsent.
  SwitchPlayer(merged, onServer);
}

void AccountManager::StartInAccount(std::shared_ptr<::PlayerData> player, bool keepCurrent) {
  if (keepCurrent) KeepCurrentPlayer();
  const std::string id = GetServerUserId();
  if (!player) player = MakeNewPlayer(id);
  // Set before the switch, which compares this id with the current player's and copies the
  // document for the file.
  player->gameSparksId = id;
  SwitchPlayer(std::move(player), nullptr);
  // The next sync uploads the player, even without changes.
  MakePendingTransaction();
}

void AccountManager::AddChanges(const ::PlayerData& copy) {
  if (!PlayerData->RunShares.Lacks(copy.RunShares)) return;
  UpdateShare();
  // The copy serves as both local version and base, so the merge finds no difference between those
  // two.
  const auto merged = PlayerDeltaMerge(copy, copy, *PlayerData).Merge();
  merged->facebookId = PlayerData->facebookId;
  merged->MissionSave = PlayerData->MissionSave;
  // The base stays the same, so what was added is still to be synchronised.
  SwitchPlayer(merged, CachedPlayerData);
  SaveNow();
  // SwitchPlayer stays silent when the id is unchanged, so listeners are told here.
  PlayerSwitched();
}

void AccountManager::ForgetReplacedPlayer(const std::string& id) {
  std::erase_if(ReplacedPlayers.Players, [&](const ReplacedPlayer& player) { return player.Id == id; });
  // Unreadable copies could still contain the deleted player's data.
  _store.DeleteUnreadable();
  SaveSoon();
}

void AccountManager::UpdateShare() {
  AccountData.UpdateShare(*PlayerData);
}

void AccountManager::Save(bool forceMainThread) {
  if (!_initialized) return;
  UpdateShare();
  // The game goes on changing PlayerData, so the store gets a copy.
  Stage(PlayerData->Copy(), forceMainThread);
}

void AccountManager::MakePendingTransaction() {
  AccountData.MakePendingTransaction(*PlayerData, CachedPlayerData);
  // The transaction's own document is reused for the file, which avoids another copy.
  Stage(AccountData.PendingTransaction->Local, false);
}

void AccountManager::Stage(std::shared_ptr<const ::PlayerData> player, bool forceMainThread) {
  _savedPlayer = std::move(player);
  _isSavedInLevel = AccountData.PlayerCurrentlyInLevelSession;
  // Log-in data is taken over only once the player of that account is the current one. Older
  // credentials for the same server are removed, so that GetCredentials finds the new ones.
  if (LastLogIn.Username && LastLogIn.Username == PlayerData->gameSparksId) {
    std::erase_if(AccountData.Credentials,
                  [this](const GameSparksCredentials& known) { return known.Server == LastLogIn.Server; });
    AccountData.Credentials.push_back(LastLogIn);
  }
  auto account = std::make_shared<::AccountData>(AccountData);
  // Copied, because the document may be serialized later, on another thread.
  if (auto& started = account->StartedPlaythrough)
    started = std::make_shared<ReplayLocationProfile>(*started);
  // Stored together, because they must have the same version.
  OrderedMap<std::string, std::shared_ptr<const Describable>> documents{
      {PlayerDataStore::PlayerDataKey, _savedPlayer}, {AccountDataKey, std::move(account)}};
  // Comparing pointers is enough, because the cached document is replaced and not modified.
  // Changing it in place would go unnoticed and never reach the file.
  if (CachedPlayerData != std::exchange(_savedCache, CachedPlayerData)) {
    documents.Set(PlayerDataStore::CachedPlayerDataKey, CachedPlayerData);
  }
  std::vector<std::string> replaced;
  for (const ReplacedPlayer& player : ReplacedPlayers.Players) replaced.push_back(player.Id);
  // Only ids are compared, so a change inside an entry that keeps its id isn't written. Before the
  // first save the optional is empty and differs even from an empty list, so the list is then
  // always stored.
  if (_savedReplaced != replaced) {
    _savedReplaced = std::move(replaced);
    documents.Set(ReplacedPlayersKey, std::make_shared<ReplacedPlayersData>(ReplacedPlayers));
  }
  _store.SetPending(documents, forceMainThread);
}

void AccountManager::SaveSoon() {
  Save(false);
  _store.WriteSoon();
}

void AccountManager::SaveNow() {
  // Serializes at once, so that the write below includes this state.
  Save(true);
  _store.WritePendingData();
}

bool AccountManager::IsSavingFailing() const {
  return _store.IsFailing();
}

bool AccountManager::ShouldSave() const {
  // The level flag belongs to the account and not to the player's document, so it is compared
  // separately.
  return _initialized && (!_savedPlayer || _isSavedInLevel != AccountData.PlayerCurrentlyInLevelSession ||
                          !PlayerData->IsEqual(_savedPlayer.get()));
}

GameSparksCredentials AccountManager::GetCredentials() const {
  for (const GameSparksCredentials& known : AccountData.Credentials) {
    if (known.Server == HttpClient::OwnServer.Id()) return known;
  }
  return {};
}

bool AccountManager::HasCredentials() const {
  const GameSparksCredentials known = GetCredentials();
  // A missing value counts as empty; both are needed.
  return !known.Username.value_or("").empty() && !known.Password.value_or("").empty();
}

void AccountManager::SetGameSparksId(const std::string& id) {
  PlayerData->gameSparksId = id;
  // The base gets the same id, so that the id isn't a difference between the two. It is changed in
  // a copy, because other holders may still use the old document and Stage detects changes by
  // pointer.
  auto cache = CachedPlayerData->Copy();
  cache->gameSparksId = id;
  CachedPlayerData = std::move(cache);
  Save(false);
}

bool AccountManager::ContinueInAccount(const std::string& id, const ::PlayerData* onServer) {
  // Checked before anything is modified, so a refusal leaves the player as it was. Without a
  // document on the server there is nothing to compare.
  if (onServer && onServer->QuillbayId != PlayerData->QuillbayId) return false;
  // Revisions of different accounts can't be compared. The merge would mistake the server for one that was
  // restored from a backup.
  auto cache = CachedPlayerData->Copy();
  PlayerData->Revision = cache->Revision = 0;
  CachedPlayerData = std::move(cache);
  SetGameSparksId(id);
  // The next sync uploads the player, even without new changes.
  MakePendingTransaction();
  return true;
}

bool AccountManager::IsTempPlayer() const {
  return PlayerData && PlayerData->gameSparksId == TempPlayerId;
}

bool AccountManager::IsOfflinePlayer() const {
  return PlayerData && PlayerData->gameSparksId == OfflinePlayerId;
}
