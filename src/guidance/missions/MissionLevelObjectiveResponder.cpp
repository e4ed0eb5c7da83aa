/*
 * Passes the packages, events and end of a level to the mission trackers, and turns their counts
 * into mission progress afterwards. During the level the counts stay in the trackers; Summary only
 * copies them into packages so that others can show them. ProcessGameIsComplete then hands them to
 * MissionLifecycle. FindLosses works from a package's summary alone and compares it with the
 * stored progress of the missions.
 */
#include "guidance/missions/MissionLevelObjectiveResponder.h"

#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "guidance/missions/MissionLifecycle.h"

namespace {
const Logger logger("MissionLevelObjectiveResponder");
}

void MissionLevelObjectiveResponder::ModifyPackageContainer(BaseUpdatePackage& container) {
  // Calling an empty std::function would throw, so a responder without this callback attaches
  // nothing.
  if (Trackers.empty() || !_shouldAttachSummary) return;
  if (_shouldAttachSummary(container)) container.AddExtension(Summary());
  // Descends into nested groups and asks the callback again for each task, so a group and a task
  // inside it can both get a summary.
  if (auto* group = As<UpdatePackage>(&container)) {
    for (const auto& task : group->Tasks) ModifyPackageContainer(*task);
  }
}

void MissionLevelObjectiveResponder::RespondToPackageContainer(
    const std::shared_ptr<BaseUpdatePackage>& container) {
  if (Trackers.empty()) return;
  // Containers are split up first, so trackers get single packages and needn't handle groups.
  for (const auto& package : GetAllIndividualPackages(container)) {
    for (const auto& tracker : Trackers)
      tracker->TrackPackage(*package, SessionCallbacks->GetCommunication());
  }
}

void MissionLevelObjectiveResponder::RespondToSequenceStart(LevelSequence& sequence) {
  if (!_isGameCompletedSequence || !_isGameCompletedSequence(sequence)) return;
  for (const auto& tracker : Trackers) tracker->TrackEndOfGame(SessionCallbacks->GetCommunication());
}

void MissionLevelObjectiveResponder::DirectUpdate(const std::shared_ptr<RuleObject>& object,
                                                  const std::string&, LevelMechanic*,
                                                  LevelCommunicationAccessor* communication, LevelSequence*) {
  if (!object) return;
  for (const auto& tracker : Trackers) tracker->TrackEvent(*object, communication);
}

// If a mission has several trackers, the summary contains the progress of the last one.
std::shared_ptr<MissionsLevelProgressSummary> MissionLevelObjectiveResponder::Summary() const {
  OrderedMap<std::string, MissionLevelProgressSnapshot> byMission;
  for (const auto& tracker : Trackers) {
    const ObjectiveSourceData& source = tracker->SourceData;
    if (source.MissionUniqueIdentifier.empty()) continue;
    auto& snapshot = byMission[source.MissionUniqueIdentifier];
    // Entries with an empty ID were skipped above, so an empty ID here means that the map has just
    // created this snapshot.
    if (snapshot.MissionUniqueId.empty()) {
      snapshot = {source.MissionUniqueIdentifier, source.MissionProviderKey, 0};
    }
    // This assigns and doesn't add: for two trackers of one mission with 2 and 5, the summary says
    // 5, while ProcessGameIsComplete advances the mission by both amounts.
    snapshot.ObjectiveTrackedProgress = tracker->GetImmediateTrackedProgressForSummaryUpdate();
  }
  auto summary = std::make_shared<MissionsLevelProgressSummary>();
  for (const auto& [id, snapshot] : byMission) {
    summary->MissionSnapshotsByProvider[snapshot.ProviderCategoryKey].push_back(snapshot);
  }
  return summary;
}

void MissionLevelObjectiveResponder::ProcessGameIsComplete(bool didWin) {
  MissionLifecycle& missions = Services::Need<MissionLifecycle>();
  for (const auto& tracker : Trackers) {
    // After a loss, a tracker with RequiresWin is skipped and its count is dropped, whereas one
    // without it still adds its count.
    if (!tracker->CanTrackerAdvanceObjective(didWin)) continue;
    missions.AdvanceObjective(tracker->SourceData.MissionUniqueIdentifier, tracker->TrackedProgress);
  }
  // Has to follow the loop, because it sends the pending progress updates that the increments
  // leave behind. It also runs if there are no trackers, since providers rely on it after a level.
  missions.AfterLevel();
}

std::shared_ptr<const MissionsLevelProgressSummary> MissionLevelObjectiveResponder::FindLosses(
    const BaseUpdatePackage& package) {
  const auto summary = package.GetExtension<MissionsLevelProgressSummary>();
  if (!summary) return nullptr;
  const MissionLifecycle& missions = Services::Need<MissionLifecycle>();
  const auto isLost = [&](const MissionLevelProgressSnapshot& snapshot) {
    const auto mission = missions.GetMissionProgressForMissionUniqueID(snapshot.MissionUniqueId);
    if (!mission) {
      logger.Warn("Removing MissionLevelProgressSnapshot - cannot find progress for MissionID: {}",
                  snapshot.MissionUniqueId);
    }
    // A mission that wasn't found gives a null objective, so its snapshot is left out of the
    // result after the warning.
    const auto* objective = mission ? dynamic_cast<const LevelObjective*>(mission->GetObjective()) : nullptr;
    // ObjectiveProgress is the stored value, without the count of the running level. If 3 was
    // counted and the stored progress doesn't complete the objective yet, these 3 are at stake; if
    // the objective is already complete, nothing is.
    return snapshot.ObjectiveTrackedProgress > 0 && objective && objective->RequireLevelWin &&
           !objective->IsCompleted(mission->ObjectiveProgress);
  };
  auto losses = std::make_shared<MissionsLevelProgressSummary>();
  for (const auto& [provider, snapshots] : summary->MissionSnapshotsByProvider) {
    for (const auto& snapshot : snapshots) {
      if (isLost(snapshot)) losses->MissionSnapshotsByProvider[provider].push_back(snapshot);
    }
  }
  return losses->MissionSnapshotsByProvider.empty() ? nullptr : losses;
}
