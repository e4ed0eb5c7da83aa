#pragma once

#include "guidance/missions/model/Mission.h"

/// How far the player is with one mission. Whoever offers the mission keeps it in the player's document, with
/// a copy of the mission as it was; `MissionLifecycle` advances it.
class MissionProgress : public CopiedByValue<MissionProgress, ExtendableDto<MissionProgress>> {
 public:
  static constexpr const char* CLASS_ID = "MissionProgress";

  std::shared_ptr<const Mission> MissionData;
  int32_t ObjectiveProgress = 0;
  /// Different for each attempt.
  std::string GeneratedAttemptId;
  /// Set once, when the objective was reached.
  bool DidComplete = false;
  /// Set by whoever offers the mission.
  bool DidReward = false;
  bool HasPendingAnalyticsUpdates = false;

  MissionProgress() : CopiedByValue(CLASS_ID) {}

  /// Ignores a mission without an objective.
  void AttachMission(std::shared_ptr<const Mission> mission);
  static std::string GenRandomAttemptId() { return Mission::GenRandomUniqueId(); }

  // Without a mission these are empty, and the numbers -1.
  std::string UniqueId() const { return MissionData ? MissionData->UniqueID : ""; }
  bool OnceOnly() const { return MissionData && MissionData->OnceOnly; }
  LocalizedText Description() const { return MissionData ? MissionData->DisplayText : LocalizedText(); }
  const Objective* GetObjective() const { return MissionData ? MissionData->Objective.get() : nullptr; }
  std::string GetObjectiveTypeName() const { return GetObjective() ? GetObjective()->ClassId : ""; }
  int GetCurrentProgress() const;
  int GetRequiredProgress() const;
  /// From 0 to 1.
  float GetCurrentOverRequiredProgress() const;
  /// The same from the stored counts alone. Any thread.
  float GetStoredProgress() const;

  /// False when nothing counts at the moment. `force`: whatever the objective's conditions say.
  bool IncrementObjectiveByAmount(int amount, bool force);
  bool IsObjectiveComplete() const;
  bool ForceObjectiveToComplete();
  /// Whether analytics is to be told now. What isn't told waits for the next forced one.
  bool CheckIfCanAllowPushingAnalyticsUpdates(bool forceFlush);

  void Merge(const MissionProgress& local, const MissionProgress& cache,
             const MissionProgress& remote) override;
  /// The mission and the attempt don't count.
  bool HasSameValues(const MissionProgress& other) const;
  void Describe(Fields& fields) override;
};
