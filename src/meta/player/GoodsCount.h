#pragma once

#include <cstdint>
#include <string>

#include "framework/core/OrderedMap.h"

class PlayerData;

/// The player's coins, fragments, boosters and extra lives, by reward id. Extra lives are those above the
/// maximum up to which lives are restored over time. Sums wrap around, since stored numbers may be damaged.
class GoodsCount : public OrderedMap<std::string, int64_t> {
 public:
  using OrderedMap::OrderedMap;
  /// The amounts that the player has.
  static GoodsCount Of(const PlayerData& player);
  /// The sum of all records in the player's document: see `GoodsRecords`.
  static GoodsCount Recorded(const PlayerData& player);

  GoodsCount& Add(const GoodsCount& other);
  GoodsCount& Subtract(const GoodsCount& other);
  bool IsZero() const;
  /// Replaces the player's amounts. Negative amounts become zero.
  void SetOn(PlayerData& player) const;
};
