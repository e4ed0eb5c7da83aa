/*
 * Decides whether a level counts for an objective before the subclass builds its tracker, and maps
 * the settings for this to their names in the data.
 */
#include "guidance/missions/LevelObjective.h"

MissionTrackerPtr LevelObjective::CreateTracker(const ObjectiveSourceData& source, bool isAReplay,
                                                bool isAtEndContent) const {
  // With ExcludeLevelReplays set, a replay counts only if isAtEndContent and
  // AllowReplaysForEndContentPlayers are both true.
  if (isAReplay && ExcludeLevelReplays && !(isAtEndContent && AllowReplaysForEndContentPlayers))
    return nullptr;
  return CreateLevelObjectiveTracker(source, RequireLevelWin);
}

void LevelObjective::Describe(Fields& fields) {
  Objective::Describe(fields);
  fields("RequireLevelWin", RequireLevelWin);
  fields("ExcludeLevelReplays", ExcludeLevelReplays);
  fields("AllowReplaysForEndContentPlayers", AllowReplaysForEndContentPlayers);
}
