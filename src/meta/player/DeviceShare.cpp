/*
 * Turns a player's coins, fragments and boosters into one map of counts by reward id, so that two
 * documents can be compared by adding and subtracting maps. Since works out what was won but isn't
 * in a share yet, with PaidOnce taking out the rewards that are counted by payment. GiveTo goes
 * the other way and adds such a map to a player's balances.
 */
#include "meta/player/DeviceShare.h"

#include <algorithm>

#include "meta/player/PlayerData.h"
#include "meta/rewards/RewardIds.h"

GoodsCount GoodsCount::Of(const PlayerData& player) {
  GoodsCount goods{{RewardIds::Coin, player.CoinBalance},
                   {RewardIds::DiamondFragment, player.DiamondFragmentInventory.Amount}};
  for (const auto& [booster, count] : player.BoosterInventory) goods.Set(booster, count);
  return goods;
}

// For example, coins rose from 100 to 180, 30 of them were paid once and a new share holds 20: 180
// - 100 - 30 - 20 leaves 30.
GoodsCount GoodsCount::Since(const PlayerData& earlier, const PlayerData& player) {
  GoodsCount goods = Of(player);
  goods.Add(Of(earlier), -1).Add(PaidOnce(player, earlier), -1);
  for (const auto& [run, share] : player.DeviceShares) {
    const DeviceShare* known = earlier.DeviceShares.Find(run);
    // An equal number means that the share hasn't changed, so it explains none of the difference.
    if (known && known->Number == share.Number) continue;
    goods.Add(share.Goods, -1);
    // Of a share that the earlier document knew, only the growth is taken off: 50 before and 70
    // now takes off 20.
    if (known) goods.Add(known->Goods);
  }
  return goods;
}

GoodsCount GoodsCount::PaidOnce(const PlayerData& player, const PlayerData& other) {
  GoodsCount goods;
  const GoodsCount counted = Of(player);
  // The lists are paired by index, so PaidOnce() has to return them in the same order for both
  // documents.
  const auto lists = player.PaidOnce(), known = other.PaidOnce();
  for (size_t i = 0; i < lists.size(); ++i) {
    for (const PaidRewards& payment : *lists[i]) {
      // What is in a box is counted when the box is claimed.
      if (!payment.BoxId.empty() || PaidRewards::Find(*known[i], payment)) continue;
      for (const RewardGrant& reward : payment.Rewards) {
        // Lives, boxes and what runs for a time aren't counted.
        if (counted.Contains(reward.Id)) goods[reward.Id] += reward.Amount;
      }
    }
  }
  return goods;
}

GoodsCount& GoodsCount::Add(const GoodsCount& other, int sign) {
  for (const auto& [id, count] : other) {
    // Skipping zeros avoids adding entries for goods that didn't change.
    if (count != 0) (*this)[id] += sign * count;
  }
  return *this;
}

void GoodsCount::GiveTo(PlayerData& player) const {
  const auto give = [](int32_t& count, int64_t more) {
    // The sum is made in 64 bits and then limited, so a balance stops at the int32_t limits
    // instead of wrapping around.
    count = static_cast<int32_t>(std::clamp<int64_t>(count + more, INT32_MIN, INT32_MAX));
  };
  for (const auto& [id, count] : *this) {
    // Every id other than coins and fragments is taken for a booster.
    give(id == RewardIds::Coin              ? player.CoinBalance
         : id == RewardIds::DiamondFragment ? player.DiamondFragmentInventory.Amount
                                            : player.BoosterInventory[id],
         count);
  }
}
