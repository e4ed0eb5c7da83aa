#pragma once

#include "framework/economy/RewardGrant.h"
#include "framework/localization/LocalizedText.h"
#include "guidance/missions/model/Objective.h"

/// Rewards of a mission.
class MissionReward : public Describable {
 public:
  /// Selects the default rewards of a delivery's task if RewardList is empty.
  int32_t Tier = 0;
  std::vector<RewardGrant> RewardList;

  bool IsValid() const;
  bool IsValidForLiveOpsUse() const { return !RewardList.empty(); }
  void Describe(Fields& fields) override;
};

/// Definition of a mission: its objective, unlock conditions and rewards. Immutable after loading.
class Mission : public CopiedByValue<Mission, CopiedProfile<Mission>> {
 public:
  static constexpr const char* CLASS_ID = "Mission";

  std::string UniqueID;
  std::string DesignNotes = "Put Designer notes here";
  LocalizedText DisplayText;
  /// For `CategorizedMissionService`: not offered again after it has ended.
  bool OnceOnly = false;
  std::shared_ptr<const ::Objective> Objective;
  PrerequisiteList UnlockRequirements;
  std::optional<MissionReward> OptionalRewards;

  Mission();
  bool CanComplete(int progress) const { return !Objective || Objective->IsCompleted(progress); }
  bool CanUnlock() const { return Prerequisite::AllAreTrue(UnlockRequirements); }
  bool IsValid() const;
  bool IsValidForLiveOpsUse() const;
  void Describe(Fields& fields) override;

  /// Returns a new id with eight characters.
  static std::string GenRandomUniqueId();

 protected:
  using CopiedByValue::CopiedByValue;

 private:
  bool HasValidObjective() const;
};

/// A mission for `CategorizedMissionService`.
class CategorizedMission : public CopiedByValue<CategorizedMission, Mission> {
 public:
  static constexpr const char* CLASS_ID = "CategorizedMission";

  std::string Category;
  /// Cooldown before the category's next mission. Below 1: the value from the settings.
  int32_t CooldownTimeSeconds = -1;
  /// Empty: the reward of the category.
  std::string RewardOverrideID;

  CategorizedMission();
  void Describe(Fields& fields) override;
};
