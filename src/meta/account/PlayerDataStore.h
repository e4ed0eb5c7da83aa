#pragma once

#include <memory>
#include <string>

class IDataStore;
class PlayerData;

/// Brings a document that an older version wrote up to what this one expects.
class PlayerDataMigration {
 public:
  static void MigrateToCurrent(PlayerData& data);
  /// From then on each player has an id that is the same on all devices.
  static void MigrateToV3(PlayerData& data);
};

/// Reads the player's documents from a store. Any thread.
class PlayerDataStore {
 public:
  static constexpr const char* PlayerDataKey = "playerData";
  static constexpr const char* CachedPlayerDataKey = "cachedPlayerData";

  explicit PlayerDataStore(IDataStore& store) : _store(store) {}

  /// Null when there is none, or none that can be read; such a text is kept under another key.
  std::shared_ptr<PlayerData> LoadPlayer();
  /// As the server knows it, so it isn't migrated.
  std::shared_ptr<PlayerData> LoadCachedPlayer() { return LoadPlayer(CachedPlayerDataKey); }

 private:
  std::shared_ptr<PlayerData> LoadPlayer(const std::string& key);

  IDataStore& _store;
};
