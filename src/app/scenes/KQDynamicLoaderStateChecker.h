#pragma once

#include <string>
#include <vector>

/// Tells which contents belong to what the player sees: packs name states such as "profile_level_boss" (the
/// kind of level) and "world_2".
class KQDynamicLoaderStateChecker {
 public:
  using States = std::vector<std::string>;
  static bool IsStateActive(const States& states);
  static bool MeetsLevelRequirement(const std::string& scene, const States& states);
  static bool MeetsZoneRequirement(const std::string& scene, const States& states);
};
