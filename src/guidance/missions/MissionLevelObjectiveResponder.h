#pragma once

#include <functional>

#include "guidance/missions/LevelObjective.h"
#include "guidance/missions/MissionsLevelProgressSummary.h"

/// Has the missions' trackers count in one play. Hears the session on its thread; the count is credited on
/// the main thread, once the play has ended.
class MissionLevelObjectiveResponder : public SessionResponder {
 public:
  KIND(MissionLevelObjectiveResponder, SessionResponder)
  using IsCompletedSequence = std::function<bool(const LevelSequence&)>;
  using ShouldAttach = std::function<bool(const BaseUpdatePackage&)>;

  /// The first question tells the sequence after the last move, the other one the packages that get a
  /// summary.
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
  /// To be called right before the level's result is recorded.
  void ProcessGameIsComplete(bool didWin);
  /// Of a package with a summary: what counts only if the level is won. Null when there is nothing to lose.
  /// Main thread only.
  static std::shared_ptr<const MissionsLevelProgressSummary> FindLosses(const BaseUpdatePackage& package);

  const std::vector<MissionTrackerPtr> Trackers;

 private:
  IsCompletedSequence _isGameCompletedSequence;
  ShouldAttach _shouldAttachSummary;
};
