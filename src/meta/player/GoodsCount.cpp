#include "meta/player/GoodsCount.h"

#include <algorithm>
#include <limits>
#include <unordered_set>

#include "meta/player/PlayerData.h"
#include "meta/rewards/RewardIds.h"

namespace {

constexpr int64_t Lowest = std::numeric_limits<int64_t>::min();
constexpr int64_t Highest = std::numeric_limits<int64_t>::max();

void AddTo(int64_t& sum, int64_t amount) {
  if (__builtin_add_overflow(sum, amount, &sum)) sum = amount < 0 ? Lowest : Highest;
}

void SubtractFrom(int64_t& sum, int64_t amount) {
  if (__builtin_sub_overflow(sum, amount, &sum)) sum = amount < 0 ? Highest : Lowest;
}

int32_t& AmountOf(PlayerData& player, const std::string& id) {
  return id == RewardIds::Coin              ? player.CoinBalance
         : id == RewardIds::DiamondFragment ? player.DiamondFragmentInventory.Amount
                                            : player.BoosterInventory[id];
}

}  // namespace

GoodsCount GoodsCount::Of(const PlayerData& player) {
  GoodsCount goods{{RewardIds::Coin, player.CoinBalance},
                   {RewardIds::DiamondFragment, player.DiamondFragmentInventory.Amount}};
  for (const auto& [booster, count] : player.BoosterInventory) goods.Set(booster, count);
  return goods;
}

GoodsCount GoodsCount::Uncounted(const PlayerData& earlier, const PlayerData& player) {
  GoodsCount goods = Of(player);
  goods.Subtract(Of(earlier)).Subtract(Paid(player, earlier));
  for (const auto& [run, share] : player.RunShares) {
    const RunShare* known = earlier.RunShares.Find(run);
    if (known && known->Number == share.Number) continue;
    goods.Subtract(share.Goods);
    if (known) goods.Add(known->Goods);
  }
  return goods;
}

GoodsCount GoodsCount::Paid(const PlayerData& player, const PlayerData& other) {
  GoodsCount goods;
  const GoodsCount counted = Of(player);
  const auto change = [&](const PaidRewards& payment, void (*add)(int64_t&, int64_t)) {
    // The contents of a box count when it is claimed.
    if (!payment.BoxId.empty()) return;
    for (const RewardGrant& reward : payment.Rewards) {
      // Lives, boxes and boosters that run for a time aren't counted.
      if (counted.Contains(reward.Id)) add(goods[reward.Id], reward.Amount);
    }
  };
  const auto lists = player.PaidOnce(), others = other.PaidOnce();
  for (size_t i = 0; i < lists.size(); ++i) {
    std::unordered_set<std::string_view> listed;
    for (const PaidRewards& payment : *lists[i]) {
      change(payment, AddTo);
      listed.insert(payment.Id);
    }
    for (const PaidRewards& payment : *others[i]) {
      if (listed.contains(payment.Id) || player.HasSettled(payment.Id)) change(payment, SubtractFrom);
    }
  }
  return goods;
}

GoodsCount& GoodsCount::Add(const GoodsCount& other) {
  for (const auto& [id, count] : other) {
    if (count != 0) AddTo((*this)[id], count);
  }
  return *this;
}

GoodsCount& GoodsCount::Subtract(const GoodsCount& other) {
  for (const auto& [id, count] : other) {
    if (count != 0) SubtractFrom((*this)[id], count);
  }
  return *this;
}

bool GoodsCount::IsZero() const {
  return std::ranges::all_of(*this, [](const auto& one) { return one.second == 0; });
}

void GoodsCount::SetOn(PlayerData& player) const {
  const auto set = [&](const std::string& id) {
    AmountOf(player, id) = static_cast<int32_t>(std::clamp<int64_t>(Get(id), 0, INT32_MAX));
  };
  for (const std::string& booster : player.BoosterInventory.Keys()) set(booster);
  for (const std::string& id : Keys()) set(id);
}
