/*
 * Stores how often the player lost each level before first winning it, and merges these numbers
 * between device and server. A node's `Merge` passes the local, cached and remote version of each
 * level to `LevelHistoryData::Merge`, which combines the three numbers. Gates and shops keep a
 * list of levels that gets its size in `MakeHistory`; merging, comparing and looking up work only
 * on the entries that exist.
 */
#include "meta/player/NodeHistoryData.h"

#include "framework/profiles/MergeUtils.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/ShopProgressProfile.h"

NodeHistoryData::NodeHistoryData() : CopiedByValue("NodeHistoryData") {}

LevelNodeHistoryData::LevelNodeHistoryData() : CopiedByValue("LevelNodeHistoryData") {}

GateHistoryData::GateHistoryData() : CopiedByValue("GateHistoryData") {}

ShopHistoryData::ShopHistoryData() : CopiedByValue("ShopHistoryData") {}

void LevelHistoryData::Merge(const LevelHistoryData& local, const LevelHistoryData& cache,
                             const LevelHistoryData& remote) {
  NumberOfLossesBeforeWinning =
      MergeUtils::MergeInt(local.NumberOfLossesBeforeWinning, cache.NumberOfLossesBeforeWinning,
                           remote.NumberOfLossesBeforeWinning);
}

void LevelNodeHistoryData::Merge(const NodeHistoryData& local, const NodeHistoryData& cache,
                                 const NodeHistoryData& remote) {
  // The base class has no levels, so each side is cast without a check. This relies on all
  // arguments having this object's class; with another class the behaviour would be undefined.
  const auto level = [](const NodeHistoryData& side) -> const LevelHistoryData& {
    return static_cast<const LevelNodeHistoryData&>(side).Level;
  };
  Level.Merge(level(local), level(cache), level(remote));
}

void LevelGroupHistoryData::Merge(const NodeHistoryData& local, const NodeHistoryData& cache,
                                  const NodeHistoryData& remote) {
  const auto levels = [](const NodeHistoryData& side) -> const std::vector<LevelHistoryData>& {
    return static_cast<const LevelGroupHistoryData&>(side).Levels;
  };
  // Only positions present in all four lists are merged, so no index passes the end of a shorter
  // one. If the cached list is empty and the others have 3 levels, the count is 0 and this object
  // keeps its values.
  const size_t count =
      std::min({Levels.size(), levels(local).size(), levels(cache).size(), levels(remote).size()});
  for (size_t i = 0; i < count; ++i) Levels[i].Merge(levels(local)[i], levels(cache)[i], levels(remote)[i]);
}

bool LevelGroupHistoryData::HasSameValues(const LevelGroupHistoryData& other) const {
  // Limiting both ranges to the shorter list means that histories with 3 and 5 levels are equal if
  // the first 3 match.
  const size_t count = std::min(Levels.size(), other.Levels.size());
  return std::equal(Levels.begin(), Levels.begin() + count, other.Levels.begin(),
                    [](const auto& one, const auto& two) { return one.HasSameValues(two); });
}

std::shared_ptr<GateHistoryData> GateHistoryData::MakeHistory() {
  auto history = std::make_shared<GateHistoryData>();
  // The new entries start with 0 losses, and `GetNumber` then finds a level for each place from 1
  // to this maximum.
  history->Levels.resize(GateProgressProfile::MaxNumberLevels);
  return history;
}

bool GateHistoryData::DidPartiallyFailToAttempt() const {
  return std::any_of(Levels.begin(), Levels.end(),
                     [](const auto& level) { return level.NumberOfLossesBeforeWinning > 0; });
}

std::shared_ptr<ShopHistoryData> ShopHistoryData::MakeHistory() {
  auto history = std::make_shared<ShopHistoryData>();
  // `Merge` never adds levels, so the list needs its full size from the start.
  history->Levels.resize(ShopProgressProfile::MaxNumberLevels);
  return history;
}

void LevelHistoryData::Describe(Fields& fields) {
  fields("NumberOfLossesBeforeWinning", NumberOfLossesBeforeWinning);
}

void LevelNodeHistoryData::Describe(Fields& fields) {
  NodeHistoryData::Describe(fields);
  fields("Level", Level);
}

void LevelGroupHistoryData::Describe(Fields& fields) {
  NodeHistoryData::Describe(fields);
  fields("Levels", Levels);
}
