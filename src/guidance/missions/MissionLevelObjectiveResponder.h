#pragma once

#include <functional>

#include "guidance/missions/LevelObjective.h"
#include "guidance/missions/MissionsLevelProgressSummary.h"

/// Forwards a level's events to the mission trackers. Runs on the session's thread, except for
/// ProcessGameIsComplete and FindLosses.
class MissionLevelObjectiveResponder : public SessionResponder {
 public:
  KIND(MissionLevelObjectiveResponder, SessionResponder)
  using IsCompletedSequence = std::function<bool(const LevelSequence&)>;
  using ShouldAttach = std::function<bool(const BaseUpdatePackage&)>;

  /// isGameCompleted: identifies the sequence that starts when the game is over. shouldAttachSummary: selects
  /// the packages that get a summary.
  MissionLevelObjectiveResponder(std::vector<MissionTrackerPtr> trackers, IsCompletedSequence isGameCompleted,
                                 ShouldAttach shouldAttachSummary)
      : Trackers(std::move(trackers)),
        _isGameCompletedSequence(std::move(isGameCompleted)),
        _shouldAttachSummary(std::move(shouldAttachSummary)) {}

  void ModifyPackageContainer(BaseUpdatePackage& container) override;
  void RespondToPackageContainer(const std::shared_ptr<BaseUpdatePackage>& container) override;
  void RespondToSequenceStart(LevelSequence& sequence) override;
  void DirectUpdate(const std::shared_ptr<RuleObject>& object, const std::string& id, LevelMechanic* mechanic,
                    LevelCommunicationAccessor* communication, LevelSequence* sequence) override;

  std::shared_ptr<MissionsLevelProgressSummary> Summary() const;
  /// Adds the progress to the missions. Called on the main thread, before the level's result is recorded.
  void ProcessGameIsComplete(bool didWin);
  /// Returns the part of the package's summary that is lost unless the player wins the level. Null if nothing
  /// would be lost. Main thread only.
  static std::shared_ptr<const MissionsLevelProgressSummary> FindLosses(const BaseUpdatePackage& package);

  const std::vector<MissionTrackerPtr> Trackers;

 private:
  IsCompletedSequence _isGameCompletedSequence;
  ShouldAttach _shouldAttachSummary;
};
