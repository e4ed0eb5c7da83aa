#pragma once

#include "framework/core/Fields.h"
#include "meta/player/GoodsCount.h"

/// Everything that the player won and spent in one run of the game, from its start to its end, apart from
/// payments (`PaidRewards`).
///
/// Only the run itself adds to its share, so of two versions the one with the higher number contains the
/// other. Documents can therefore meet in any order and any number of times, also after the server was
/// restored from a backup. A run that starts from a copied or restored save folder has a share of its own.
class RunShare : public Describable {
 public:
  /// Incremented by each change.
  int32_t Number = 0;
  /// When the last change was sent. 0 in shares of older versions of the game.
  int64_t Time = 0;
  GoodsCount Goods;

  void Describe(Fields& fields) override {
    fields("Number", Number);
    fields("Time", Time);
    fields("Goods", Goods);
  }
};
