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
