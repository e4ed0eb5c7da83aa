#pragma once

#include <cstdint>
#include <string>

#include "framework/core/OrderedMap.h"

class PlayerData;

/// Amounts of everything that is counted for the player, by reward id: coins, fragments, boosters. Additions
/// saturate, since stored numbers can't be trusted.
class GoodsCount : public OrderedMap<std::string, int64_t> {
 public:
  using OrderedMap::OrderedMap;
  static GoodsCount Of(const PlayerData& player);
  /// Change since the earlier document that is neither in a share nor in a payment yet.
  static GoodsCount Uncounted(const PlayerData& earlier, const PlayerData& player);
  /// The listed payments of `player`, less those of the other document that `player` also lists or has
  /// settled.
  static GoodsCount Paid(const PlayerData& player, const PlayerData& other);

  GoodsCount& Add(const GoodsCount& other);
  GoodsCount& Subtract(const GoodsCount& other);
  bool IsZero() const;
  /// Replaces the player's amounts. Nobody owes anything: what is below zero becomes zero.
  void SetOn(PlayerData& player) const;
};
