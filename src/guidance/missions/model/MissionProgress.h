#pragma once

#include "guidance/missions/model/Mission.h"

/// Progress of the player in a mission. The mission's provider stores it in the player's document together
/// with a copy of the mission. Updated by `MissionLifecycle`.
class MissionProgress : public CopiedByValue<MissionProgress, ExtendableDto<MissionProgress>> {
 public:
  static constexpr const char* CLASS_ID = "MissionProgress";

  std::shared_ptr<const Mission> MissionData;
  int32_t ObjectiveProgress = 0;
  /// Unique for each attempt.
  std::string GeneratedAttemptId;
  /// Set once, when the objective is reached.
  bool DidComplete = false;
  /// Set by the mission's provider.
  bool DidReward = false;
  bool HasPendingAnalyticsUpdates = false;

  MissionProgress() : CopiedByValue(CLASS_ID) {}

  /// Ignores missions without an objective.
  void AttachMission(std::shared_ptr<const Mission> mission);
  static std::string GenRandomAttemptId() { return Mission::GenRandomUniqueId(); }

  // Without a mission, texts are empty and numbers are -1.
  std::string UniqueId() const { return MissionData ? MissionData->UniqueID : ""; }
  bool OnceOnly() const { return MissionData && MissionData->OnceOnly; }
  LocalizedText Description() const { return MissionData ? MissionData->DisplayText : LocalizedText(); }
  const Objective* GetObjective() const { return MissionData ? MissionData->Objective.get() : nullptr; }
  std::string GetObjectiveTypeName() const { return GetObjective() ? GetObjective()->ClassId : ""; }
  int GetCurrentProgress() const;
  int GetRequiredProgress() const;
  /// From 0 to 1, or -1 if the mission has no required number.
  float GetCurrentOverRequiredProgress() const;
  /// From 0 to 1. Only uses stored numbers, so it can be called on any thread.
  float GetStoredProgress() const;

  /// Returns false if nothing counts at the moment. force: ignores the objective's conditions.
  bool IncrementObjectiveByAmount(int amount, bool force);
  bool IsObjectiveComplete() const;
  bool ForceObjectiveToComplete();
  /// Returns whether progress should be sent to analytics now. Otherwise it is sent with the next forced
  /// update.
  bool CheckIfCanAllowPushingAnalyticsUpdates(bool forceFlush);

  void Merge(const MissionProgress& local, const MissionProgress& cache,
             const MissionProgress& remote) override;
  /// Ignores the mission and the attempt.
  bool HasSameValues(const MissionProgress& other) const;
  void Describe(Fields& fields) override;
};
