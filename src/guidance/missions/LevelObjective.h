#pragma once

#include "guidance/missions/model/Objective.h"
#include "level/engine/session/SessionResponder.h"

class MissionLifecycle;

/// Whom a tracker counts for.
struct ObjectiveSourceData {
  std::string MissionProviderKey;
  std::string MissionUniqueIdentifier;
};

/// Counts in one level what one mission wants. Lives on the session's thread; the count is credited when the
/// level's result is recorded.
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
  /// What the player would lose now.
  virtual int GetImmediateTrackedProgressForSummaryUpdate() const { return TrackedProgress; }
  bool CanTrackerAdvanceObjective(bool didWin) const { return didWin || !RequiresWin; }
};
using MissionTrackerPtr = std::shared_ptr<MissionLevelObjectiveTracker>;

/// Is earned inside of levels.
class LevelObjective : public Objective {
 public:
  bool RequireLevelWin = false;
  /// Levels that were won before don't count.
  bool ExcludeLevelReplays = false;
  /// But for a player who has no others left.
  bool AllowReplaysForEndContentPlayers = false;

  /// Null when this level doesn't count.
  MissionTrackerPtr CreateTracker(const ObjectiveSourceData& source, bool isAReplay,
                                  bool isAtEndContent) const;
  void Describe(Fields& fields) override;

 protected:
  using Objective::Objective;
  virtual MissionTrackerPtr CreateLevelObjectiveTracker(const ObjectiveSourceData& source,
                                                        bool requiresWin) const = 0;
};
