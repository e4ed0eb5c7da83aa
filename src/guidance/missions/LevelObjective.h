#pragma once

#include "guidance/missions/model/Objective.h"
#include "level/engine/session/SessionResponder.h"

class MissionLifecycle;

/// Identifies the mission whose progress a tracker counts.
struct ObjectiveSourceData {
  std::string MissionProviderKey;
  std::string MissionUniqueIdentifier;
};

/// Counts a mission's progress in one level, on the session's thread. The progress is added to the mission
/// after the level; if RequiresWin is set, only after a win.
class MissionLevelObjectiveTracker {
 public:
  bool RequiresWin = false;
  int TrackedProgress = 0;
  ObjectiveSourceData SourceData;

  MissionLevelObjectiveTracker(ObjectiveSourceData source, bool requiresWin)
      : RequiresWin(requiresWin), SourceData(std::move(source)) {}
  virtual ~MissionLevelObjectiveTracker() = default;

  virtual void TrackPackage(const BaseUpdatePackage& package, LevelCommunicationAccessor& communication) {}
  virtual void TrackEndOfGame(LevelCommunicationAccessor& communication) {}
  virtual void TrackEvent(const RuleObject& event, LevelCommunicationAccessor* communication) {}
  /// Progress so far, for summaries during the level.
  virtual int GetImmediateTrackedProgressForSummaryUpdate() const { return TrackedProgress; }
  bool CanTrackerAdvanceObjective(bool didWin) const { return didWin || !RequiresWin; }
};
using MissionTrackerPtr = std::shared_ptr<MissionLevelObjectiveTracker>;

/// An objective that progresses during levels.
class LevelObjective : public Objective {
 public:
  bool RequireLevelWin = false;
  /// Levels that were already won don't count.
  bool ExcludeLevelReplays = false;
  /// ExcludeLevelReplays doesn't apply to players who have completed the main path.
  bool AllowReplaysForEndContentPlayers = false;

  /// Returns null if this level doesn't count.
  MissionTrackerPtr CreateTracker(const ObjectiveSourceData& source, bool isAReplay,
                                  bool isAtEndContent) const;
  void Describe(Fields& fields) override;

 protected:
  using Objective::Objective;
  virtual MissionTrackerPtr CreateLevelObjectiveTracker(const ObjectiveSourceData& source,
                                                        bool requiresWin) const = 0;
};
