/*
 * Translates a node and one of its levels into the place that the unlock rules understand, then
 * asks these rules which boosters are locked or how to display them. The functions on offer first
 * get the locked ids from their counterparts above and pass them on with the same place, so both
 * answers agree. Nothing is stored between calls.
 */
#include "meta/catalogue/LevelBoosterLocks.h"

#include "level/rules/boosters/BoosterUnlockRequirementsAccessor.h"
#include "meta/catalogue/NodeProfile.h"
#include "meta/player/BoosterOptions.h"

namespace {

// Collects the analytics ids of all levels in the node, not just of this one. If a gate after
// level 15 has the levels a and b, the ids are "15.1" and "15.2", and the index for b is 2.
BoosterLevelPlace MakePlace(const NodeProfile& node, const KQMiniLevelProfile& level) {
  BoosterLevelPlace place{node.Path, {}, node.GetLevelLocationIndexInNode(level.UniqueIdentifier)};
  for (const std::string& id : node.GetUniqueIds())
    place.AnalyticsIds.push_back(node.GetAnalyticsIdForUniqueId(id));
  return place;
}

}  // namespace

std::vector<std::string> GetLockedPreBoosters(const BoosterUnlockRequirementsAccessor& locks,
                                              const NodeProfile* node, const KQMiniLevelProfile* level) {
  if (!node || !level) return {};
  return locks.GetLockedBoosters(MakePlace(*node, *level), level->LockedPreBoosters,
                                 BoosterOptions::PreGame());
}

std::vector<std::string> GetLockedMidBoosters(const BoosterUnlockRequirementsAccessor& locks,
                                              const NodeProfile* node, const KQMiniLevelProfile* level) {
  if (!node || !level) return {};
  return locks.GetLockedBoosters(MakePlace(*node, *level), level->LockedMidBoosters,
                                 BoosterOptions::MidGame());
}

std::vector<BoosterDisplayConfiguration> GetPreBoostersOnOffer(const BoosterUnlockRequirementsAccessor& locks,
                                                               const NodeProfile* node,
                                                               const KQMiniLevelProfile* level) {
  // `MakePlace` takes references, so both pointers must be checked before it is called.
  if (!node || !level) return {};
  return locks.MakeBoosterDisplayConfigurations(BoosterOptions::PreGame(),
                                                GetLockedPreBoosters(locks, node, level),
                                                MakePlace(*node, *level), [](const auto& id) { return id; });
}

std::vector<BoosterDisplayConfiguration> GetMidBoostersOnOffer(const BoosterUnlockRequirementsAccessor& locks,
                                                               const NodeProfile* node,
                                                               const KQMiniLevelProfile* level) {
  // Unlike before a level, missing data doesn't empty the list: the rules get no place and an
  // empty list of locks, so the boosters beside the board can still be shown.
  const auto place = node && level ? std::optional(MakePlace(*node, *level)) : std::nullopt;
  return locks.MakeBoosterDisplayConfigurations(BoosterOptions::MidGame(),
                                                GetLockedMidBoosters(locks, node, level), place,
                                                [](const auto& id) { return id; });
}
