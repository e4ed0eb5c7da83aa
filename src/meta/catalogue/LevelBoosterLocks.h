#pragma once

#include <string>
#include <vector>

class BoosterUnlockRequirementsAccessor;
struct BoosterDisplayConfiguration;
class KQMiniLevelProfile;
class NodeProfile;

// What is locked in a level of the catalogue, by its own wish or since the player hasn't come far enough.
// Empty without a node or level.
std::vector<std::string> GetLockedPreBoosters(const BoosterUnlockRequirementsAccessor& locks,
                                              const NodeProfile* node, const KQMiniLevelProfile* level);
std::vector<std::string> GetLockedMidBoosters(const BoosterUnlockRequirementsAccessor& locks,
                                              const NodeProfile* node, const KQMiniLevelProfile* level);
/// What a popup offers before the level, with its locks. Their pictures are named like the boosters.
std::vector<BoosterDisplayConfiguration> GetPreBoostersOnOffer(const BoosterUnlockRequirementsAccessor& locks,
                                                               const NodeProfile* node,
                                                               const KQMiniLevelProfile* level);
/// The boosters beside the board. Without a node or level, none is locked.
std::vector<BoosterDisplayConfiguration> GetMidBoostersOnOffer(const BoosterUnlockRequirementsAccessor& locks,
                                                               const NodeProfile* node,
                                                               const KQMiniLevelProfile* level);
