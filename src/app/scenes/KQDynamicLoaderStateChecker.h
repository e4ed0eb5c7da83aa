#pragma once

#include <string>
#include <vector>

/// Determines which sound packs are needed. A pack can require states such as "profile_level_boss" (kind of
/// level) and "world_2".
class KQDynamicLoaderStateChecker {
 public:
  using States = std::vector<std::string>;
  static bool IsStateActive(const States& states);
  static bool MeetsLevelRequirement(const std::string& scene, const States& states);
  static bool MeetsZoneRequirement(const std::string& scene, const States& states);
};
