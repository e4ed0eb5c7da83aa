/*
 * Reads the player's document as JSON text from a key-value store. The public `LoadPlayer` passes
 * its key to the private overload and migrates the result in memory only; nothing here writes it
 * back.
 */
#include "meta/account/PlayerDataStore.h"

#include "framework/profiles/JsonHelper.h"
#include "framework/storage/IDataStore.h"
#include "framework/values/Guid.h"
#include "meta/account/KQDataStore.h"
#include "meta/player/PlayerData.h"

void PlayerDataMigration::MigrateToCurrent(PlayerData& data) {
  MigrateToV3(data);
  // Documents of newer versions keep their version number.
  data.SchemaVersion = std::max(data.SchemaVersion, PlayerData::CodeVersion);
}

void PlayerDataMigration::MigrateToV3(PlayerData& data) {
  if (data.SchemaVersion > 2) return;
  // An id that is already present is kept, so only a missing or empty one is replaced.
  if (data.QuillbayId.value_or("").empty()) data.QuillbayId = MakeGuid();
  data.SchemaVersion = 3;
}

std::shared_ptr<PlayerData> PlayerDataStore::LoadPlayer() {
  auto player = LoadPlayer(PlayerDataKey);
  if (player) PlayerDataMigration::MigrateToCurrent(*player);
  return player;
}

std::shared_ptr<PlayerData> PlayerDataStore::LoadPlayer(const std::string& key) {
  const std::string text = _store.Get(key, "");
  if (text.empty()) return nullptr;
  std::string problem;
  auto player = JsonHelper::DeserializeObject<PlayerData>(text, &problem);
  if (player && problem.empty()) return player;
  // Keeps the raw text, for example under "playerData.unreadable". A later failure of the same key
  // overwrites it.
  _store.Set(key + ".unreadable", text);
  KQDataStore::ReportError("Player Data Failed to Deserialize", problem);
  return player;
}
