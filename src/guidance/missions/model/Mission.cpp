/*
 * Checks whether missions and their rewards are complete enough to use, and lists their fields for
 * the framework. Mission::IsValid and IsValidForLiveOpsUse share the objective check and differ in
 * what they ask of rewards and unlock requirements. Missing OptionalRewards pass both.
 */
#include "guidance/missions/model/Mission.h"

#include "framework/values/Guid.h"

Mission::Mission() : CopiedByValue(CLASS_ID) {}

CategorizedMission::CategorizedMission() : CopiedByValue(CLASS_ID) {}

// An empty RewardList passes here, whereas IsValidForLiveOpsUse demands at least one entry.
bool MissionReward::IsValid() const {
  return std::none_of(RewardList.begin(), RewardList.end(),
                      [](const RewardGrant& reward) { return reward.Id.empty() || reward.Amount == 0; });
}

// An objective with a ProgressRequired of 0 passes only if it doesn't count progress, as with
// StateBasedObjective. A null prerequisite fails the check, although AllAreTrue would treat it as
// met.
bool Mission::HasValidObjective() const {
  return Objective && !Prerequisite::ContainsNone(Objective->ProgressPrereqs) &&
         (Objective->ProgressRequired >= 1 || !Objective->RequiresProgressCounters());
}

bool Mission::IsValid() const {
  return (!OptionalRewards || OptionalRewards->IsValid()) &&
         !Prerequisite::ContainsNone(UnlockRequirements) && HasValidObjective();
}

bool Mission::IsValidForLiveOpsUse() const {
  return (!OptionalRewards || OptionalRewards->IsValidForLiveOpsUse()) && HasValidObjective();
}

void Mission::Describe(Fields& fields) {
  CopiedProfile::Describe(fields);
  fields("UniqueID", UniqueID);
  fields("DesignNotes", DesignNotes);
  fields("DisplayText", DisplayText);
  fields("OnceOnly", OnceOnly);
  fields("Objective", Objective);
  fields("UnlockRequirements", UnlockRequirements);
  fields("OptionalRewards", OptionalRewards);
}

std::string Mission::GenRandomUniqueId() {
  return MakeGuid().substr(0, 8);
}

void CategorizedMission::Describe(Fields& fields) {
  Mission::Describe(fields);
  fields("Category", Category);
  fields("CooldownTimeSeconds", CooldownTimeSeconds);
  fields("RewardOverrideID", RewardOverrideID);
}

void MissionReward::Describe(Fields& fields) {
  fields("Tier", Tier);
  fields("RewardList", RewardList);
}
