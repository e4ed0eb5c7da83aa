/*
 * Reads and copies the boss data of a level.
 */
#include "level/rules/modes/BossModeSessionProfile.h"

void BossModeSessionProfile::Describe(Fields& fields) {
  KQSessionProfile::Describe(fields);
  fields("Boss", Boss);
  // Reading may leave this null, but the session dereferences it untested.
  if (!Boss) Boss = std::make_shared<BossProfile>();
}

void BossModeSessionProfile::ReplaceDataWithProfile(const LevelProfile& other) {
  KQSessionProfile::ReplaceDataWithProfile(other);
  if (const auto* level = dynamic_cast<const BossModeSessionProfile*>(&other)) Boss = level->Boss;
}
