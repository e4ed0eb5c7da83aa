#pragma once

#include <memory>
#include <string>

class IDataStore;
class PlayerData;

/// Converts documents of older versions.
class PlayerDataMigration {
 public:
  static void MigrateToCurrent(PlayerData& data);
  /// Adds the player id that is the same on all devices.
  static void MigrateToV3(PlayerData& data);
  /// Adds the gifts that earlier versions only noted in the history of lives, so that none is accepted again.
  static void AddAcceptedGifts(PlayerData& data);
  /// Returns whether the document has the share `GoodsRecords::Start`. In documents of earlier versions it is
  /// missing, or lacks the extra lives.
  static bool HasStartShare(const PlayerData& data);
  /// Adds this share, or its lives. New players get it, too.
  static void AddStartShare(PlayerData& data);
  /// Does this for both documents of a device: the changes since `cached` stay changes.
  static void AddStartShare(PlayerData& cached, PlayerData& player);
};

/// Reads the player's documents from a store. Any thread.
class PlayerDataStore {
 public:
  static constexpr const char* PlayerDataKey = "playerData";
  static constexpr const char* CachedPlayerDataKey = "cachedPlayerData";

  explicit PlayerDataStore(IDataStore& store) : _store(store) {}

  /// Returns null if no document is stored or if it is unreadable. Text with errors is also copied to another
  /// key.
  std::shared_ptr<PlayerData> LoadPlayer();
  /// Not migrated, because it must match the server's version.
  std::shared_ptr<PlayerData> LoadCachedPlayer() { return LoadPlayer(CachedPlayerDataKey); }

 private:
  std::shared_ptr<PlayerData> LoadPlayer(const std::string& key);

  IDataStore& _store;
};
