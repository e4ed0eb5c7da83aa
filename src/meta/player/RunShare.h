#pragma once

#include <optional>

#include "framework/core/Fields.h"
#include "meta/player/GoodsCount.h"

class RunShare;
using RunShares = OrderedMap<std::string, RunShare>;

/// Everything that the player won and spent in one run of the game, from its start to its end, apart from
/// payments (`PaidRewards`).
///
/// Only the run itself adds to its share, so of two versions the one with the higher number contains the
/// other. Documents can therefore meet in any order and any number of times, also after the server was
/// restored from a backup.
///
/// The runs of a device form a chain, which a run that starts from a copied or restored save folder leaves.
/// The oldest runs of a chain are folded into one share, whose number is how many it contains. As runs follow
/// one another, the fold with the higher number contains the other, too.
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

/// The id of a run's share: "CHAIN.INDEX.RANDOM".
struct RunId {
  std::string Chain;
  int32_t Index = 0;

  /// None for a fold, and for shares of older versions of the game, which know no chains.
  static std::optional<RunId> Read(const std::string& id);
  /// The id of the chain's fold.
  static std::string FoldOf(const std::string& chain) { return chain + ".runs"; }
  /// The chain of a run or of a fold; empty for other shares.
  static std::string ChainOf(const std::string& id) {
    const size_t end = id.find('.');
    return end == id.npos ? "" : id.substr(0, end);
  }
  /// An id for a new run. Begins a new chain if other runs have continued this one, or if a part is missing.
  static std::string MakeNext(const RunShares& shares, std::string& chain);
};

/// Folds the oldest runs if there are many shares. `now` is the time at which the shares are sent.
/// `sharesSince` is `PlayerData::SharesSince`.
void FoldOldShares(RunShares& shares, int64_t& sharesSince, int64_t now);
