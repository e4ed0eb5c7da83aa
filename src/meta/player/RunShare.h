#pragma once

#include <optional>

#include "framework/core/Fields.h"
#include "meta/player/GoodsCount.h"

class RunShare;
using RunShares = OrderedMap<std::string, RunShare>;

/// Goods that the player won and spent in one run of the game, apart from payments (`PaidRewards`).
/// `AccountData::BeginRun` starts a new run.
///
/// Only the run itself changes its share, so the version with the highest number includes all others.
/// Documents can therefore be merged in any order and repeatedly, also after the server was restored from a
/// backup.
///
/// The runs of a device form a chain. If there are many shares, the oldest runs of a chain are folded into
/// one share, whose `Number` counts them. Runs are folded in order, so the fold with the highest number
/// includes all others.
class RunShare : public Describable {
 public:
  /// Incremented by each change.
  int32_t Number = 0;
  /// Time at which changes of this share were last sent; 0 if never or unknown.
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

  /// Returns nothing for a fold, and for shares of older versions of the game, which have no chain.
  static std::optional<RunId> Read(const std::string& id);
  /// The id of the chain's fold.
  static std::string FoldOf(const std::string& chain) { return chain + ".runs"; }
  /// The chain of a run or of a fold; empty for other shares.
  static std::string ChainOf(const std::string& id) {
    const size_t end = id.find('.');
    return end == id.npos ? "" : id.substr(0, end);
  }
  /// Creates the id of a new run. Starts a new chain if runs of this one are missing, or if two runs have the
  /// same index because the save folder was copied.
  static std::string MakeNext(const RunShares& shares, std::string& chain);
};

/// Folds the oldest runs if there are many shares, and removes the oldest other shares above a second limit.
/// `now` is the time at which the shares are sent. `sharesSince` is `PlayerData::SharesSince`.
void FoldOldShares(RunShares& shares, int64_t& sharesSince, int64_t now);
