#include "meta/catalogue/LevelBoosterLocks.h"

#include "level/rules/boosters/BoosterUnlockRequirementsAccessor.h"
#include "meta/catalogue/NodeProfile.h"

namespace {

BoosterLevelPlace MakePlace(const NodeProfile& node, const KQMiniLevelProfile& level) {
  BoosterLevelPlace place{node.Path, {}, node.GetLevelLocationIndexInNode(level.UniqueIdentifier)};
  for (const std::string& id : node.GetUniqueIds())
    place.AnalyticsIds.push_back(node.GetAnalyticsIdForUniqueId(id));
  return place;
}

}  // namespace

const std::vector<std::string>& GetPreGameBoosterIds() {
  static const std::vector<std::string> ids = {"booster_plus-moves", "booster_color-clear",
                                               "booster_color-change"};
  return ids;
}

const std::vector<std::string>& GetMidGameBoosterIds() {
  static const std::vector<std::string> ids = {"booster_tile-pop", "booster_line-clear_horizontal",
                                               "booster_line-clear_vertical"};
  return ids;
}

std::vector<std::string> GetLockedPreBoosters(const BoosterUnlockRequirementsAccessor& locks,
                                              const NodeProfile* node, const KQMiniLevelProfile* level) {
  if (!node || !level) return {};
  return locks.GetLockedBoosters(MakePlace(*node, *level), level->LockedPreBoosters, GetPreGameBoosterIds());
}

std::vector<std::string> GetLockedMidBoosters(const BoosterUnlockRequirementsAccessor& locks,
                                              const NodeProfile* node, const KQMiniLevelProfile* level) {
  if (!node || !level) return {};
  return locks.GetLockedBoosters(MakePlace(*node, *level), level->LockedMidBoosters, GetMidGameBoosterIds());
}

std::vector<BoosterDisplayConfiguration> GetPreBoostersOnOffer(const BoosterUnlockRequirementsAccessor& locks,
                                                               const NodeProfile* node,
                                                               const KQMiniLevelProfile* level) {
  if (!node || !level) return {};
  return locks.MakeBoosterDisplayConfigurations(GetPreGameBoosterIds(),
                                                GetLockedPreBoosters(locks, node, level),
                                                MakePlace(*node, *level), [](const auto& id) { return id; });
}
