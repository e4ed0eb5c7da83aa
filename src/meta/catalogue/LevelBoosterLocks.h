#pragma once

#include <string>
#include <vector>

class BoosterUnlockRequirementsAccessor;
struct BoosterDisplayConfiguration;
class KQMiniLevelProfile;
class NodeProfile;

/// The boosters that the player is offered before a level, in that order.
const std::vector<std::string>& GetPreGameBoosterIds();
/// Those beside the board.
const std::vector<std::string>& GetMidGameBoosterIds();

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
