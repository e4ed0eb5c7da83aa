#include "meta/player/RunShare.h"

#include <algorithm>
#include <charconv>
#include <set>

#include <spdlog/fmt/fmt.h>

#include "framework/values/Guid.h"

namespace {

/// Above the first limit, runs are folded. Above the second one, shares that can't be folded are removed.
constexpr size_t MaxShares = 60, MaxSharesWithoutChain = 100;

/// State of a chain, from its shares.
struct ChainState {
  /// Number of runs in the fold.
  int32_t Folded = 0;
  /// Indexes of the runs that aren't folded.
  std::multiset<int32_t> Runs;

  ChainState(const RunShares& shares, const std::string& chain)
      : Folded(shares.Get(RunId::FoldOf(chain)).Number) {
    for (const auto& [id, share] : shares) {
      if (const auto run = RunId::Read(id); run && run->Chain == chain) Runs.insert(run->Index);
    }
  }
  /// Returns whether the next run can be folded: it must be listed, and a later run must exist, which shows
  /// that it has ended.
  bool CanFold() const { return Runs.size() > 1 && *Runs.begin() == Folded && Runs.count(Folded) == 1; }
  bool CanContinue() const {
    return !Runs.empty() && *Runs.begin() == Folded &&
           std::adjacent_find(Runs.begin(), Runs.end()) == Runs.end();
  }
};

}  // namespace

std::optional<RunId> RunId::Read(const std::string& id) {
  const size_t index = id.find('.') + 1, end = id.find('.', index);
  if (index == 0 || end == id.npos) return std::nullopt;
  RunId run{id.substr(0, index - 1)};
  const auto read = std::from_chars(id.data() + index, id.data() + end, run.Index);
  return read.ec == std::errc() && read.ptr == id.data() + end ? std::optional(run) : std::nullopt;
}

std::string RunId::MakeNext(const RunShares& shares, std::string& chain) {
  const auto newId = [] { return MakeGuid().substr(0, 8); };
  const ChainState state(shares, chain);
  const bool isSame = !chain.empty() && state.CanContinue() && *state.Runs.rbegin() < INT32_MAX;
  if (!isSame) chain = newId();
  return fmt::format("{}.{}.{}", chain, isSame ? *state.Runs.rbegin() + 1 : 0, newId());
}

void FoldOldShares(RunShares& shares, int64_t& sharesSince, int64_t now) {
  const auto remove = [&](const std::string& id) {
    // `SharesSince` shows other devices that the sums include the removed share.
    sharesSince = std::max(sharesSince, shares.Get(id).Time + 1);
    shares.Remove(id);
  };
  const auto findOldest = [&](const auto& isWanted) {
    std::string oldest;
    for (const auto& [id, share] : shares) {
      if (isWanted(id) && (oldest.empty() || share.Time < shares.Find(oldest)->Time)) oldest = id;
    }
    return oldest;
  };
  while (shares.size() > MaxShares) {
    const std::string oldest = findOldest([&](const std::string& id) {
      const auto run = RunId::Read(id);
      if (!run || run->Index != shares.Get(RunId::FoldOf(run->Chain)).Number) return false;
      return ChainState(shares, run->Chain).CanFold();
    });
    if (oldest.empty()) break;
    const RunShare share = shares.Get(oldest);
    RunShare& fold = shares[RunId::FoldOf(RunId::ChainOf(oldest))];
    ++fold.Number;
    fold.Time = now;
    fold.Goods.Add(share.Goods);
    remove(oldest);
  }
  // Above the second limit, removes the oldest shares that can't be folded: first those without a chain, then
  // single runs.
  while (shares.size() > MaxSharesWithoutChain) {
    std::string oldest = findOldest([](const std::string& id) { return RunId::ChainOf(id).empty(); });
    if (oldest.empty())
      oldest = findOldest([](const std::string& id) { return RunId::Read(id).has_value(); });
    if (oldest.empty()) break;
    remove(oldest);
  }
}
