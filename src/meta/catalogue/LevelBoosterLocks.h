#pragma once

#include <string>
#include <vector>

class BoosterUnlockRequirementsAccessor;
struct BoosterDisplayConfiguration;
class KQMiniLevelProfile;
class NodeProfile;

// Return the boosters that are locked in a level, either by the level itself or because they are unlocked
// later on the map. Empty without a node or level.
std::vector<std::string> GetLockedPreBoosters(const BoosterUnlockRequirementsAccessor& locks,
                                              const NodeProfile* node, const KQMiniLevelProfile* level);
std::vector<std::string> GetLockedMidBoosters(const BoosterUnlockRequirementsAccessor& locks,
                                              const NodeProfile* node, const KQMiniLevelProfile* level);
/// Returns the boosters for the popup before a level, with their locks. Empty without a node or level.
std::vector<BoosterDisplayConfiguration> GetPreBoostersOnOffer(const BoosterUnlockRequirementsAccessor& locks,
                                                               const NodeProfile* node,
                                                               const KQMiniLevelProfile* level);
/// The boosters beside the board. Without a node or level, none is locked.
std::vector<BoosterDisplayConfiguration> GetMidBoostersOnOffer(const BoosterUnlockRequirementsAccessor& locks,
                                                               const NodeProfile* node,
                                                               const KQMiniLevelProfile* level);
