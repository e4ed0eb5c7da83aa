/*
 * Keeps the progress of one attempt at a mission and reconciles the local, cached and remote
 * copies of it. Most methods reach the objective through MissionData, so a mission has to be
 * attached before progress can change. ObjectiveProgress and DidComplete are separate:
 * incrementing changes only the number, while IsObjectiveComplete looks at both.
 */
#include "guidance/missions/model/MissionProgress.h"

#include "framework/profiles/MergeUtils.h"

// A rejected mission leaves the one attached before in place.
void MissionProgress::AttachMission(std::shared_ptr<const Mission> mission) {
  if (mission && mission->Objective) MissionData = std::move(mission);
}

int MissionProgress::GetCurrentProgress() const {
  const Objective* objective = GetObjective();
  return objective ? objective->GetProgressForDisplay(ObjectiveProgress) : -1;
}

int MissionProgress::GetRequiredProgress() const {
  const Objective* objective = GetObjective();
  return objective ? objective->GetProgressRequired() : -1;
}

// With 3 of 4 this gives 0.75. Without a mission both numbers are -1, which fails the check as
// well.
float MissionProgress::GetCurrentOverRequiredProgress() const {
  const int current = GetCurrentProgress(), required = GetRequiredProgress();
  return current >= 0 && required > 0 ? static_cast<float>(current) / static_cast<float>(required) : -1;
}

float MissionProgress::GetStoredProgress() const {
  const Objective* objective = GetObjective();
  // DidComplete comes first, so a completed objective without a required number still yields 1
  // instead of dividing by zero.
  if (DidComplete || !objective || objective->ProgressRequired <= 0) return DidComplete ? 1 : 0;
  return std::clamp(static_cast<float>(ObjectiveProgress) / static_cast<float>(objective->ProgressRequired),
                    0.0f, 1.0f);
}

// The result stays between 0 and the required progress: at 8 of 10, adding 5 gives 10. A negative
// amount lowers it. Without a required number there is no upper limit. True means that the update
// was accepted, even if the number stayed the same.
bool MissionProgress::IncrementObjectiveByAmount(int amount, bool force) {
  const Objective* objective = GetObjective();
  if (!objective || !objective->CanUpdate(force)) return false;
  ObjectiveProgress = std::max(0, ObjectiveProgress + amount);
  const int required = GetRequiredProgress();
  if (required > 0) ObjectiveProgress = std::min(ObjectiveProgress, required);
  return true;
}

// DidComplete keeps the objective complete even if the conditions of a StateBasedObjective are no
// longer met. A missing mission counts as complete.
bool MissionProgress::IsObjectiveComplete() const {
  return !MissionData || DidComplete || MissionData->CanComplete(ObjectiveProgress);
}

bool MissionProgress::ForceObjectiveToComplete() {
  const Objective* objective = GetObjective();
  if (!objective) return false;
  ObjectiveProgress = objective->ProgressRequired;
  return DidComplete = true;
}

bool MissionProgress::CheckIfCanAllowPushingAnalyticsUpdates(bool forceFlush) {
  if (!MissionData) return false;
  // Reports whether progress was waiting and clears the mark, so a second flush in a row returns
  // false.
  if (forceFlush) return std::exchange(HasPendingAnalyticsUpdates, false);
  const Objective* objective = GetObjective();
  const bool isAllowed = objective && objective->DoesAllowConstantAnalyticsProgressUpdates();
  HasPendingAnalyticsUpdates = !isAllowed;
  return isAllowed;
}

// Reads all values before changing any, because this object may be one of the arguments.
void MissionProgress::Merge(const MissionProgress& local, const MissionProgress& cache,
                            const MissionProgress& remote) {
  const int32_t progress =
      MergeUtils::MergeInt(local.ObjectiveProgress, cache.ObjectiveProgress, remote.ObjectiveProgress);
  const bool didComplete = local.DidComplete || cache.DidComplete || remote.DidComplete;
  const bool didReward = local.DidReward || cache.DidReward || remote.DidReward;
  // The pending mark is taken from the local side alone, unlike completion and reward, which hold
  // as soon as one side has them.
  const bool isPending = local.HasPendingAnalyticsUpdates;
  // The first side with a mission wins. If none has one, this object keeps its own. The list holds
  // copies of the pointers, so assigning MissionData is harmless even if this object is an
  // argument.
  for (const auto& mission : {local.MissionData, remote.MissionData, cache.MissionData}) {
    if (!mission) continue;
    MissionData = mission;
    break;
  }
  HasPendingAnalyticsUpdates = isPending;
  DidComplete = didComplete;
  DidReward = didReward;
  // Uses ProgressRequired instead of GetRequiredProgress, which may access the map: merging can run on a
  // background thread.
  const Objective* objective = GetObjective();
  const int required = objective ? objective->ProgressRequired : 0;
  ObjectiveProgress = required > 0 ? std::min(progress, required) : progress;
}

bool MissionProgress::HasSameValues(const MissionProgress& other) const {
  return ObjectiveProgress == other.ObjectiveProgress && DidComplete == other.DidComplete &&
         DidReward == other.DidReward;
}

void MissionProgress::Describe(Fields& fields) {
  ExtendableDto::Describe(fields);
  fields("MissionData", MissionData);
  fields("ObjectiveProgress", ObjectiveProgress);
  fields("GeneratedAttemptId", GeneratedAttemptId);
  fields("DidComplete", DidComplete);
  fields("DidReward", DidReward);
  fields("HasPendingAnalyticsUpdates", HasPendingAnalyticsUpdates);
}
