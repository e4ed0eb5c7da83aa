#pragma once

#include <cstdint>
#include <string>

#include "framework/core/OrderedMap.h"

class PlayerData;

/// The player's coins, fragments and boosters, by reward id. Additions saturate instead of overflowing, since
/// stored numbers may be damaged.
class GoodsCount : public OrderedMap<std::string, int64_t> {
 public:
  using OrderedMap::OrderedMap;
  static GoodsCount Of(const PlayerData& player);
  /// Change since the earlier document that is neither in a share nor in a payment yet.
  static GoodsCount Uncounted(const PlayerData& earlier, const PlayerData& player);
  /// Sum of the payments listed in `player`, minus the same payments in `other`. Also subtracts payments in
  /// `other` that `player` has settled.
  static GoodsCount Paid(const PlayerData& player, const PlayerData& other);

  GoodsCount& Add(const GoodsCount& other);
  GoodsCount& Subtract(const GoodsCount& other);
  bool IsZero() const;
  /// Replaces the player's amounts. Negative amounts become zero.
  void SetOn(PlayerData& player) const;
};
