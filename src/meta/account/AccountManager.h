#pragma once

#include <functional>
#include <memory>
#include <string>

#include "context/ApplicationContext.h"
#include "framework/core/Signal.h"
#include "meta/account/AccountData.h"
#include "meta/player/IPlayerAccount.h"

class BackgroundThreadRunner;
class KQDataStore;

/// Owns the documents that describe the player on this device, and keeps them in the save file. Main thread
/// only; loading is done beside it. Owned by the application context.
class AccountManager : public IPlayerAccount, public IPlayerSaving {
 public:
  /// The id on the server of a player who was made without one.
  static constexpr const char* OfflinePlayerId = "offline";
  /// That of a placeholder, until the player manager makes a real player.
  static constexpr const char* TempPlayerId = "temp";
  static constexpr const char* AccountDataKey = "accountData";

  /// The document that is played with. Null before the account is loaded.
  std::shared_ptr<::PlayerData> PlayerData;
  /// The last state that is known to be on the server. Replaced whole, never changed.
  std::shared_ptr<const ::PlayerData> CachedPlayerData;
  /// The latest that the server is known to hold; null when none is known. Never changed.
  std::shared_ptr<const ::PlayerData> RemotePlayerData;
  /// How many of each the server counts for the player, by their short codes.
  OrderedMap<std::string, int32_t> VirtualGoods;
  ::AccountData AccountData;

  /// Makes the document of a new player; set by the player manager.
  std::function<std::shared_ptr<::PlayerData>(const std::string& userId)> MakeNewPlayer;
  /// Who is logged in to the server; set by its client.
  std::function<std::string()> GetServerUserId;
  /// Another player is played with from now on.
  Signal<> PlayerSwitched;

  /// The device's id is asked for once, when the account has none. Without a thread all is loaded at once.
  AccountManager(KQDataStore& store, std::shared_ptr<BackgroundThreadRunner> asyncThread = nullptr,
                 std::function<std::string()> findDeviceId = nullptr);

  /// A step of the start: loads the documents.
  void Initialize(std::function<void()> callback);
  bool IsInitialized() const override { return _initialized; }

  const std::shared_ptr<::PlayerData>& GetPlayerData() const override { return PlayerData; }
  void SetPlayerData(std::shared_ptr<::PlayerData> player) override { PlayerData = std::move(player); }
  PlaythroughData& GetPlaythroughData() override { return AccountData; }

  void NewPlayer() override;
  /// Without a cache, the server is taken to know the player as it is. Whoever has a copy of the new player
  /// already spares the main thread that for the save file.
  void SwitchPlayer(std::shared_ptr<::PlayerData> newPlayer, std::shared_ptr<const ::PlayerData> cache,
                    std::shared_ptr<const ::PlayerData> copy = nullptr);
  /// The account that has this document on the server is logged in. Its player goes on as he was left here,
  /// if he was.
  void SwitchAccount(std::shared_ptr<::PlayerData> onServer);
  /// The account in use can't be reached any more, so that nobody knows what its server has got.
  void SetPlayerAside();
  /// Before a copy of the player goes somewhere: see `RunShare`.
  void UpdateShare();
  /// Puts copies of all documents into the save file, which is written a little later. Does nothing before
  /// the account is loaded. `forceMainThread` turns them into text at once, for when the game is about to
  /// end.
  void Save(bool forceMainThread);
  /// Holds on to what changed since the device and the server last agreed, and saves all.
  void MakePendingTransaction();
  /// The same as `Save`, and it is on the disk in a moment: before the player can read what he won.
  void SaveSoon();
  /// The same as `Save`, and it is on the disk when this returns.
  void SaveNow() override;
  /// The last one came to nothing: nobody else may forget yet what the player has got from him.
  bool IsSavingFailing() const;
  /// The player's document isn't as it was last saved, or a level was begun or ended since.
  bool ShouldSave() const;

  /// For logging in again.
  bool HasCredentials() const;
  void SetGameSparksId(const std::string& id);
  /// The player goes on in this account, as another online folder is there than before. Coming back, they
  /// bring along what they did since. False, and nothing is changed, when that account has another player on
  /// the server; null: none.
  bool GoOnInAccount(const std::string& id, const ::PlayerData* onServer);
  /// The player had to go on in another account than his own.
  bool HasLostAccount() const;
  bool IsTempPlayer() const override;
  bool IsOfflinePlayer() const;

 private:
  struct Documents;
  void LogDataLoadingErrors();
  Documents Load() const;
  void Place(Documents documents);
  void Stage(std::shared_ptr<const ::PlayerData> player, bool forceMainThread);

  KQDataStore& _store;
  std::shared_ptr<BackgroundThreadRunner> _asyncThread;
  std::function<std::string()> _findDeviceId;
  bool _initialized = false;
  std::string _lastQuillbayId;
  std::shared_ptr<const ::PlayerData> _savedPlayer, _savedCache;
  bool _isSavedInLevel = false;
};
