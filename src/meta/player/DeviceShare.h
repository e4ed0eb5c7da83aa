#pragma once

#include "framework/core/Fields.h"

class PlayerData;

/// So many of all that adds up when several devices change it, by the reward's id: coins, fragments,
/// boosters.
class GoodsCount : public OrderedMap<std::string, int64_t> {
 public:
  using OrderedMap::OrderedMap;
  static GoodsCount Of(const PlayerData& player);
  /// What the player got since the earlier document that no share holds yet, but for what is paid once.
  static GoodsCount Since(const PlayerData& earlier, const PlayerData& player);
  /// Of what is paid once, all that the other document doesn't hold.
  static GoodsCount PaidOnce(const PlayerData& player, const PlayerData& other);

  GoodsCount& Add(const GoodsCount& other, int sign = 1);
  void GiveTo(PlayerData& player) const;
};

/// What one device won in one run, which lasts from a start of the game to the next one.
///
/// Sums stay right because all that is won counts in one place: in the share of its run, which nobody else
/// adds to, or under the id of what is paid once. Where two documents meet, the higher number of each share
/// holds all of the lower one. So it doesn't matter how often shares arrive, nor in which order, nor whether
/// the server went back to a backup meanwhile. A save file holds the shares as they are at that moment, and
/// whoever starts from it begins a run of his own: a copied player folder and one that was put back look the
/// same, and need not be told apart.
class DeviceShare : public Describable {
 public:
  /// Grows with each change.
  int32_t Number = 0;
  /// When the last change was sent. 0 in those of older versions of the game.
  int64_t Time = 0;
  GoodsCount Goods;

  void Describe(Fields& fields) override {
    fields("Number", Number);
    fields("Time", Time);
    fields("Goods", Goods);
  }
};
