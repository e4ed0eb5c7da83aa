/*
 * Holds the player's counters and the history of each node, and merges them from a local, a cached
 * and a remote copy. Shops are kept in NonLinearHistory, while levels and gates are kept in
 * LinearHistory, both by the exported location of the node. GetNodeHistory creates entries on
 * demand, and GetLevelHistory looks up a single level inside one. For merging, the class of the
 * histories found at a node decides how they are combined.
 */
#include "meta/player/GameHistoryData.h"

#include <array>

#include "framework/core/Log.h"
#include "framework/profiles/DtoJsonConverter.h"
#include "framework/profiles/MergeUtils.h"
#include "meta/catalogue/NodeProfile.h"

namespace {

const Logger logger("GameHistoryData");

using Histories = RecordMap<NodeHistoryData>;
using Sides = std::array<const NodeHistoryData*, 3>;

// A missing side is a null pointer, for which the cast gives null as well, so it simply doesn't
// count.
template <class Kind>
bool HasAny(const Sides& sides) {
  return std::any_of(sides.begin(), sides.end(),
                     [](const auto& side) { return dynamic_cast<const Kind*>(side); });
}

/// Missing histories and those of another class count as empty.
template <class Kind>
std::shared_ptr<Kind> MergeAs(Sides sides, std::shared_ptr<Kind> empty) {
  // After this loop each side points to a Kind, which the static_cast below relies on. The array
  // is a copy, so the caller's sides stay as they were.
  for (auto& side : sides) {
    if (!dynamic_cast<const Kind*>(side)) side = empty.get();
  }
  const auto& [local, cache, remote] = sides;
  // Starts as a copy of the remote history, or of the local one if the remote has none of this
  // class, so whatever Merge doesn't set keeps a value from there.
  auto merged = std::make_shared<Kind>(static_cast<const Kind&>(remote == empty.get() ? *local : *remote));
  merged->Merge(*local, *cache, *remote);
  return merged;
}

// Visits each node that at least one of the three sides has. The maps for levels and gates and for
// shops differ only in `mergeSides`, which may return null to leave a node out.
template <class MergeSides>
Histories MergeHistories(const Histories& local, const Histories& cache, const Histories& remote,
                         MergeSides mergeSides) {
  Histories merged;
  for (const Histories* side : {&local, &cache, &remote}) {
    for (const auto& [node, history] : *side) {
      // A node found on several sides was already merged from all of them on its first visit.
      if (merged.Find(node)) continue;
      const Sides sides{local.Find(node), cache.Find(node), remote.Find(node)};
      // Histories of an unknown class, written by a newer version, can't be merged.
      const NodeHistoryData* latest = sides[2] ? sides[2] : sides[0];
      // typeid compares the exact class, so this holds only for a plain NodeHistoryData and not
      // for the classes derived from it. Such a history is copied whole, from the remote side if
      // it has one, otherwise from the local side.
      const bool isUnknown = latest && typeid(*latest) == typeid(NodeHistoryData);
      if (auto one = isUnknown ? latest->Copy() : mergeSides(sides)) merged.Set(node, one);
    }
  }
  merged.ShareAll(local);
  return merged;
}

std::shared_ptr<NodeHistoryData> MergeLinear(const Sides& sides) {
  // One gate among the sides is enough to treat the node as a gate; a level history at the same
  // location then counts as empty.
  if (HasAny<GateHistoryData>(sides)) return MergeAs(sides, GateHistoryData::MakeHistory());
  // Shops don't belong in the linear map, so the node is dropped from it.
  if (HasAny<ShopHistoryData>(sides)) return nullptr;
  return MergeAs(sides, std::make_shared<LevelNodeHistoryData>());
}

std::shared_ptr<NodeHistoryData> MergeNonLinear(const Sides& sides) {
  // The reverse of MergeLinear: without a shop on one of the sides, the node is left out.
  return HasAny<ShopHistoryData>(sides) ? MergeAs(sides, ShopHistoryData::MakeHistory()) : nullptr;
}

// Merge and HasSameValues both go through this list, so a counter added here is merged and
// compared at once. Describe needs a line of its own for it.
constexpr std::array MergedCounts = {
    &GameHistoryData::NumberOfLevelWins,   &GameHistoryData::NumbersOfTimesRanOutOfMoves,
    &GameHistoryData::NumberOfLevelLosses, &GameHistoryData::NumberOfLevelQuits,
    &GameHistoryData::NumberOfLevelStarts, &GameHistoryData::NumberOfOutOfLives,
};

}  // namespace

std::shared_ptr<NodeHistoryData> GameHistoryData::GetNodeHistory(const NodeProfile* node) {
  // Without a node there is no key, so the caller gets a history that isn't stored, and changes to
  // it don't reach the document.
  if (!node) return std::make_shared<NodeHistoryData>();
  // Has to agree with MergeLinear and MergeNonLinear, which drop shops from the one map and
  // anything but shops from the other.
  const bool isShop = dynamic_cast<const ShopNodeProfile*>(node);
  Histories& histories = isShop ? NonLinearHistory : LinearHistory;
  const std::string key = NodeLocation(node).Export();
  std::shared_ptr<NodeHistoryData> history = histories.Get(key);
  if (history) return history;
  if (isShop) {
    history = ShopHistoryData::MakeHistory();
  } else if (dynamic_cast<const GateNodeProfile*>(node)) {
    history = GateHistoryData::MakeHistory();
  } else {
    history = std::make_shared<LevelNodeHistoryData>();
  }
  // Stored right away, so later calls for the same location return this very object. Merely asking
  // for a history can therefore add an entry to the document.
  histories.Set(key, history);
  return history;
}

std::shared_ptr<LevelHistoryData> GameHistoryData::GetLevelHistory(const NodeProfile* node,
                                                                   const LevelLocation& level) {
  if (!node) return std::make_shared<LevelHistoryData>();
  const auto history = GetNodeHistory(node);
  // The returned pointer shares ownership of the node's history but points to the level inside it.
  // The level thus stays valid as long as the caller holds the pointer, and changes go to the
  // node's own history.
  if (LevelHistoryData* found = history->GetNumber(level.LocationIndexInNode)) return {history, found};
  logger.Warn("{} has no history of a level {}", NodeLocation(node).Export(), level.LocationIndexInNode);
  // This substitute spares the caller a null check, but it belongs to no node, so what is written
  // to it isn't kept.
  return std::make_shared<LevelHistoryData>();
}

void GameHistoryData::Merge(const GameHistoryData& local, const GameHistoryData& cache,
                            const GameHistoryData& remote) {
  for (auto count : MergedCounts) {
    this->*count = MergeUtils::MergeInt(local.*count, cache.*count, remote.*count);
  }
  LastLevelPlayed =
      MergeUtils::MergeValue(local.LastLevelPlayed, cache.LastLevelPlayed, remote.LastLevelPlayed);
  LastModePlayed = MergeUtils::MergeValue(local.LastModePlayed, cache.LastModePlayed, remote.LastModePlayed);
  LinearHistory = MergeHistories(local.LinearHistory, cache.LinearHistory, remote.LinearHistory, MergeLinear);
  NonLinearHistory =
      MergeHistories(local.NonLinearHistory, cache.NonLinearHistory, remote.NonLinearHistory, MergeNonLinear);
}

bool GameHistoryData::HasSameValues(const GameHistoryData& other) const {
  // Compares the counters by value and the two maps through their own HasSameValues.
  return std::all_of(MergedCounts.begin(), MergedCounts.end(),
                     [&](auto count) { return this->*count == other.*count; }) &&
         LastLevelPlayed == other.LastLevelPlayed && LastModePlayed == other.LastModePlayed &&
         LinearHistory.HasSameValues(other.LinearHistory) &&
         NonLinearHistory.HasSameValues(other.NonLinearHistory);
}

// Registers each concrete class that GetNodeHistory can create and store. A new kind of node
// history needs an entry here as well as a branch there and in the merge functions.
std::shared_ptr<const BaseProfileConverter> GameHistoryData::NodeHistoryConvertors() {
  auto converter = std::make_shared<DtoJsonConverter<NodeHistoryData>>();
  converter->AddClassIdConverter<LevelNodeHistoryData>();
  converter->AddClassIdConverter<GateHistoryData>();
  converter->AddClassIdConverter<ShopHistoryData>();
  return converter;
}

void GameHistoryData::Describe(Fields& fields) {
  fields("NumberOfLevelWins", NumberOfLevelWins);
  fields("NumbersOfTimesRanOutOfMoves", NumbersOfTimesRanOutOfMoves);
  fields("NumberOfLevelLosses", NumberOfLevelLosses);
  fields("NumberOfLevelQuits", NumberOfLevelQuits);
  fields("NumberOfLevelStarts", NumberOfLevelStarts);
  fields("NumberOfOutOfLives", NumberOfOutOfLives);
  fields("NumberOfSuspiciousLives", NumberOfSuspiciousLives);
  fields("LastLevelPlayed", LastLevelPlayed);
  fields("LastModePlayed", LastModePlayed);
  fields("LinearHistory", LinearHistory);
  fields("NonLinearHistory", NonLinearHistory);
}
