/*
 * Moves goods between the player's document, where they lie in separate fields, and one map by
 * reward id. Reading takes either the amounts in those fields or the sum of all records for the
 * same ids, so that both maps can be compared. Writing limits each amount to what its field can
 * hold.
 */
#include "meta/player/GoodsCount.h"

#include <algorithm>

#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/rewards/RewardIds.h"

namespace {

/// Wraps around, so that the sum of damaged numbers doesn't depend on their order.
void AddTo(int64_t& sum, uint64_t amount) {
  sum = static_cast<int64_t>(static_cast<uint64_t>(sum) + amount);
}

// Takes every other id for a booster, so extra lives must be handled before this is called.
int32_t& AmountOf(PlayerData& player, const std::string& id) {
  return id == RewardIds::Coin              ? player.CoinBalance
         : id == RewardIds::DiamondFragment ? player.DiamondFragmentInventory.Amount
                                            : player.BoosterInventory[id];
}

// Missing lives are only refilled if there are extra ones: with 3 lives, 0 extra leaves 3, but 2
// extra makes 7. The timer stops then, as nothing is left to restore.
void SetExtraLives(PlayerData& player, int64_t extra) {
  constexpr int most = LivesModule::GenerationMax;
  player.Lives = std::min(player.Lives, most);
  if (extra <= 0) return;
  player.Lives = most + static_cast<int32_t>(std::min<int64_t>(extra, INT32_MAX - most));
  player.TimeRegenerationStarted = 0;
}

}  // namespace

GoodsCount GoodsCount::Of(const PlayerData& player) {
  constexpr int most = LivesModule::GenerationMax;
  GoodsCount goods{{RewardIds::Coin, player.CoinBalance},
                   {RewardIds::DiamondFragment, player.DiamondFragmentInventory.Amount},
                   {RewardIds::LivesUnrestricted, std::max(player.Lives, most) - most}};
  for (const auto& [booster, count] : player.BoosterInventory) goods.Set(booster, count);
  return goods;
}

// `Of` only supplies the ids here. Its amounts are replaced by the sums.
GoodsCount GoodsCount::Recorded(const PlayerData& player) {
  GoodsCount sum, goods = Of(player);
  for (const GoodsRecords* records : player.AllGoodsRecords()) {
    sum.Add(records->Sum().Goods);
  }
  // Ignores the boxes and temporary boosters of payments.
  for (auto& [id, count] : goods) count = sum.Get(id);
  return goods;
}

GoodsCount& GoodsCount::Add(const GoodsCount& other) {
  for (const auto& [id, count] : other) {
    if (count != 0) AddTo((*this)[id], static_cast<uint64_t>(count));
  }
  return *this;
}

GoodsCount& GoodsCount::Subtract(const GoodsCount& other) {
  for (const auto& [id, count] : other) {
    if (count != 0) AddTo((*this)[id], -static_cast<uint64_t>(count));
  }
  return *this;
}

bool GoodsCount::IsZero() const {
  return std::ranges::all_of(*this, [](const auto& one) { return one.second == 0; });
}

// Boosters that the map lacks become zero, since the first loop visits the player's own. Coins,
// fragments and extra lives that it lacks stay as they are.
void GoodsCount::SetOn(PlayerData& player) const {
  const auto set = [&](const std::string& id) {
    if (id == RewardIds::LivesUnrestricted) return SetExtraLives(player, Get(id));
    AmountOf(player, id) = static_cast<int32_t>(std::clamp<int64_t>(Get(id), 0, INT32_MAX));
  };
  for (const std::string& booster : player.BoosterInventory.Keys()) set(booster);
  for (const std::string& id : Keys()) set(id);
}
