#pragma once

#include "guidance/missions/model/Mission.h"

/// Progress of the player in a mission. Stored in the player's document together with a copy of the mission.
/// Updated by `MissionLifecycle`.
class MissionProgress : public CopiedByValue<MissionProgress, ExtendableDto<MissionProgress>> {
 public:
  static constexpr const char* CLASS_ID = "MissionProgress";

  std::shared_ptr<const Mission> MissionData;
  int32_t ObjectiveProgress = 0;
  /// Unique for each attempt.
  std::string GeneratedAttemptId;
  /// True once the objective was reached.
  bool DidComplete = false;
  /// Set by `StoryMissionService` when the reward is granted. Other providers don't use it.
  bool DidReward = false;
  bool HasPendingAnalyticsUpdates = false;

  MissionProgress() : CopiedByValue(CLASS_ID) {}

  /// Ignores missions without an objective.
  void AttachMission(std::shared_ptr<const Mission> mission);
  static std::string GenRandomAttemptId() { return Mission::GenRandomUniqueId(); }

  // Without a mission, texts are empty and numbers are -1, except for GetStoredProgress.
  std::string UniqueId() const { return MissionData ? MissionData->UniqueID : ""; }
  bool OnceOnly() const { return MissionData && MissionData->OnceOnly; }
  LocalizedText Description() const { return MissionData ? MissionData->DisplayText : LocalizedText(); }
  const Objective* GetObjective() const { return MissionData ? MissionData->Objective.get() : nullptr; }
  std::string GetObjectiveTypeName() const { return GetObjective() ? GetObjective()->ClassId : ""; }
  int GetCurrentProgress() const;
  int GetRequiredProgress() const;
  /// Current divided by required progress, or -1 if no progress is required.
  float GetCurrentOverRequiredProgress() const;
  /// From 0 to 1. Only uses stored numbers, so it can be called on any thread.
  float GetStoredProgress() const;

  /// Returns false if the objective doesn't accept progress at the moment. force: ignores the objective's
  /// prerequisites.
  bool IncrementObjectiveByAmount(int amount, bool force);
  bool IsObjectiveComplete() const;
  bool ForceObjectiveToComplete();
  /// Returns whether to send progress to analytics now. Progress that must wait is marked as pending until a
  /// call with forceFlush.
  bool CheckIfCanAllowPushingAnalyticsUpdates(bool forceFlush);

  void Merge(const MissionProgress& local, const MissionProgress& cache,
             const MissionProgress& remote) override;
  /// Compares only the progress, the completion and the reward.
  bool HasSameValues(const MissionProgress& other) const;
  void Describe(Fields& fields) override;
};
