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

/// Owns the documents that describe the player on this device, and stores them in the save file. Main thread
/// only, except for loading. Owned by the application context.
class AccountManager : public IPlayerAccount, public IPlayerSaving {
 public:
  /// Server id of players who don't have an account on the server yet.
  static constexpr const char* OfflinePlayerId = "offline";
  /// Server id of the placeholder that exists until the player manager creates a real player.
  static constexpr const char* TempPlayerId = "temp";
  static constexpr const char* AccountDataKey = "accountData";
  static constexpr const char* ReplacedPlayersKey = "replacedPlayers";

  /// The current player's document. Until the account is loaded, an empty one set by the player manager.
  std::shared_ptr<::PlayerData> PlayerData;
  /// Last version synchronised with the server; the base for merging. Immutable; replaced as a whole.
  std::shared_ptr<const ::PlayerData> CachedPlayerData;
  /// Latest known version on the server, or null. Immutable.
  std::shared_ptr<const ::PlayerData> RemotePlayerData;
  /// Number of virtual goods on the server, by short code.
  OrderedMap<std::string, int32_t> VirtualGoods;
  ::AccountData AccountData;
  ReplacedPlayersData ReplacedPlayers;
  /// Credentials of the last log-in. `AccountData` receives them together with the player of that account, so
  /// that a game that is killed in between returns to the account of its player.
  GameSparksCredentials LastLogIn;

  /// Creates a new player's document. Set by `MakeMetaServices`.
  std::function<std::shared_ptr<::PlayerData>(const std::string& userId)> MakeNewPlayer;
  /// Returns the device's own game from before it joined a server, or null. Set by `AuthenticationService`.
  std::function<std::shared_ptr<::PlayerData>()> FindEarlierGame;
  /// Returns the id of the user logged in to the server, or an empty text. Set by the server's client.
  std::function<std::string()> GetServerUserId;
  /// Sent after the first call of `SwitchPlayer`, and after each later one that changes the player.
  Signal<> PlayerSwitched;
  /// Sent as soon as another player has replaced the current one. Listeners delete their data about the
  /// previous player, because a deletion on another device doesn't reach it.
  Signal<> PlayerLeft;

  /// findDeviceId is called once, if the account has no device id. Without a thread everything is loaded
  /// synchronously.
  AccountManager(KQDataStore& store, std::shared_ptr<BackgroundThreadRunner> asyncThread = nullptr,
                 std::function<std::string()> findDeviceId = nullptr);

  /// Loads the documents when the game starts.
  void Initialize(std::function<void()> callback);
  bool IsInitialized() const override { return _initialized; }

  const std::shared_ptr<::PlayerData>& GetPlayerData() const override { return PlayerData; }
  void SetPlayerData(std::shared_ptr<::PlayerData> player) override { PlayerData = std::move(player); }
  PlaythroughData& GetPlaythroughData() override { return AccountData; }

  void NewPlayer() override;
  /// Returns the device's own game if a person's game has replaced it, and removes it from `ReplacedPlayers`.
  /// Otherwise returns `FindEarlierGame`.
  std::shared_ptr<::PlayerData> TakeOwnGame();
  /// cache: the last synchronised document. Null: the server is assumed to have the same version as
  /// `newPlayer`.
  /// copy: an existing copy of `newPlayer` for the save file. Null: one is created.
  void SwitchPlayer(std::shared_ptr<::PlayerData> newPlayer, std::shared_ptr<const ::PlayerData> cache,
                    std::shared_ptr<const ::PlayerData> copy = nullptr);
  /// Switches to the account with this document on the server. If its player was replaced on this device
  /// before, adds the changes that the server lacks.
  /// keepCurrent: keeps the current player in `ReplacedPlayers`. Otherwise the server must have all changes.
  void SwitchAccount(std::shared_ptr<::PlayerData> onServer, bool keepCurrent = false);
  /// Switches to an account without a document, and uploads the player there. Null: creates a new player.
  void StartInAccount(std::shared_ptr<::PlayerData> player, bool keepCurrent);
  /// Adds the changes that only this copy of the current player has, and saves the player.
  void AddChanges(const ::PlayerData& copy);
  /// Deletes a replaced player (`PlayerDelta::Id`), after the player's data was deleted on another device.
  void ForgetReplacedPlayer(const std::string& id);
  /// Updates this run's share with the goods won or spent since the last call. Call this before copying
  /// the player.
  void UpdateShare();
  /// Queues copies of the documents for the save file, which is written a little later. Does nothing before
  /// the account is loaded. forceMainThread: serializes them immediately.
  void Save(bool forceMainThread);
  /// Creates the pending transaction from all changes since the last synchronisation, and queues the
  /// documents for the save file.
  void MakePendingTransaction();
  /// Like `Save`, but the writing thread writes the file immediately.
  void SaveSoon();
  /// Like `Save`, but waits until the file is written.
  void SaveNow() override;
  /// Returns whether the last save failed. Received rewards must then stay on the server, or they could be
  /// lost.
  bool IsSavingFailing() const;
  /// Returns whether the player's document or `PlayerCurrentlyInLevelSession` has changed since the last
  /// save. Also true if a loaded account wasn't saved yet.
  bool ShouldSave() const;

  /// Credentials for logging in to the current server again. Empty if there are none.
  GameSparksCredentials GetCredentials() const;
  bool HasCredentials() const;
  void SetGameSparksId(const std::string& id);
  /// Continues with the current player in this account: after joining a server, or if the server has lost the
  /// previous account. onServer: the account's document, or null. Returns false and changes nothing if it
  /// belongs to another player.
  bool ContinueInAccount(const std::string& id, const ::PlayerData* onServer);
  bool IsTempPlayer() const override;
  bool IsOfflinePlayer() const;

 private:
  struct Documents;
  void KeepCurrentPlayer();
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
  /// Ids of the replaced players in the store. Empty before the first save.
  std::optional<std::vector<std::string>> _savedReplaced;
  bool _isSavedInLevel = false;
};
