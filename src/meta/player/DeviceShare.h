#pragma once

#include "framework/core/Fields.h"

class PlayerData;

/// So many of all that adds up when several devices change it, by the reward's id: coins, fragments,
/// boosters.
class GoodsCount : public OrderedMap<std::string, int64_t> {
 public:
  using OrderedMap::OrderedMap;
  static GoodsCount Of(const PlayerData& player);
  /// What the player got since the earlier document, but for what is paid once: two devices that both have
  /// that payment know it by its id.
  static GoodsCount Since(const PlayerData& earlier, const PlayerData& player);
  /// Of what is paid once, all that the other document doesn't hold.
  static GoodsCount PaidOnce(const PlayerData& player, const PlayerData& other);

  GoodsCount& Add(const GoodsCount& other, int sign = 1);
  void GiveTo(PlayerData& player) const;
};

/// What one device has brought to the player's document. A document that holds less of it than another one is
/// older, or comes from an older backup.
class DeviceShare : public Describable {
 public:
  /// Of the last change. Grows with each.
  int32_t Number = 0;
  /// But for saved changes, and for what is paid once.
  GoodsCount Goods;

  void Describe(Fields& fields) override {
    fields("Number", Number);
    fields("Goods", Goods);
  }
};

/// What the server didn't know yet when the game started from a save file. A copy of that file has it, too,
/// and it counts once.
class SavedChange : public Describable {
 public:
  std::string Id;
  GoodsCount Goods;

  SavedChange() = default;
  SavedChange(std::string id, GoodsCount goods) : Id(std::move(id)), Goods(std::move(goods)) {}
  void Describe(Fields& fields) override {
    fields("Id", Id);
    fields("Goods", Goods);
  }
};
