#include "meta/account/PlayerDataStore.h"

#include "framework/profiles/JsonHelper.h"
#include "framework/storage/IDataStore.h"
#include "framework/values/Guid.h"
#include "meta/account/KQDataStore.h"
#include "meta/player/PlayerData.h"
#include "meta/rewards/RewardIds.h"

void PlayerDataMigration::MigrateToCurrent(PlayerData& data) {
  MigrateToV3(data);
  AddAcceptedGifts(data);
  // Documents of newer versions keep their version number.
  data.SchemaVersion = std::max(data.SchemaVersion, PlayerData::CodeVersion);
}

void PlayerDataMigration::MigrateToV3(PlayerData& data) {
  if (data.SchemaVersion > 2) return;
  if (data.QuillbayId.value_or("").empty()) data.QuillbayId = MakeGuid();
  data.SchemaVersion = 3;
}

void PlayerDataMigration::AddAcceptedGifts(PlayerData& data) {
  for (const LivesDelta& change : data.LivesHistory) {
    if (change.Gift && !data.AcceptedGifts.Contains(*change.Gift))
      data.AcceptedGifts.AddPayment(*change.Gift, {});
  }
}

bool PlayerDataMigration::HasStartShare(const PlayerData& data) {
  const GoodsRecord* start = data.RunShares.Find(GoodsRecords::Start);
  return start && start->Goods.Contains(RewardIds::LivesUnrestricted);
}

void PlayerDataMigration::AddStartShare(PlayerData& data) {
  if (HasStartShare(data)) return;
  constexpr const char* lives = RewardIds::LivesUnrestricted;
  const GoodsCount goods = GoodsCount::Of(data).Subtract(GoodsCount::Recorded(data));
  const bool lacksOnlyLives = !data.RunShares.empty();
  GoodsRecord& start = data.RunShares.Change(GoodsRecords::Start);
  if (!lacksOnlyLives) start.Goods.Add(goods);
  start.Goods.Set(lives, goods.Get(lives));
  // Newer documents contain the changes of older ones.
  start.Number = data.Revision;
}

void PlayerDataMigration::AddStartShare(PlayerData& cached, PlayerData& player) {
  AddStartShare(cached);
  if (HasStartShare(player)) return;
  player.RunShares.Set(GoodsRecords::Start, cached.RunShares.Find(GoodsRecords::Start)->Copy());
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
  _store.Set(key + ".unreadable", text);
  KQDataStore::ReportError("Player Data Failed to Deserialize", problem);
  return player;
}
