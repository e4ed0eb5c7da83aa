#pragma once

#include "framework/economy/RewardGrant.h"
#include "framework/localization/LocalizedText.h"
#include "guidance/missions/model/Objective.h"

/// What the player gets for a mission.
class MissionReward : public Describable {
 public:
  /// Chooses the default rewards of a delivery, for an empty list.
  int32_t Tier = 0;
  std::vector<RewardGrant> RewardList;

  bool IsValid() const;
  bool IsValidForLiveOpsUse() const { return !RewardList.empty(); }
  void Describe(Fields& fields) override {
    fields("Tier", Tier);
    fields("RewardList", RewardList);
  }
};

/// A goal that the player works towards over several levels. Designers' data, which isn't changed once read.
class Mission : public CopiedByValue<Mission, CopiedProfile<Mission>> {
 public:
  static constexpr const char* CLASS_ID = "Mission";

  std::string UniqueID;
  std::string DesignNotes = "Put Designer notes here";
  LocalizedText DisplayText;
  /// Never offered again once it has ended.
  bool OnceOnly = false;
  std::shared_ptr<const ::Objective> Objective;
  PrerequisiteList UnlockRequirements;
  std::optional<MissionReward> OptionalRewards;

  Mission() : CopiedByValue(CLASS_ID) {}
  bool CanComplete(int progress) const { return !Objective || Objective->IsCompleted(progress); }
  bool CanUnlock() const { return Prerequisite::AllAreTrue(UnlockRequirements); }
  bool IsValid() const;
  bool IsValidForLiveOpsUse() const;
  void Describe(Fields& fields) override;

  /// Eight letters that no other mission has.
  static std::string GenRandomUniqueId();

 protected:
  using CopiedByValue::CopiedByValue;

 private:
  bool HasValidObjective() const;
};

/// One of several missions that a player chooses from by its category.
class CategorizedMission : public CopiedByValue<CategorizedMission, Mission> {
 public:
  static constexpr const char* CLASS_ID = "CategorizedMission";

  std::string Category;
  /// Until the next mission of the category; below 1: that of the settings.
  int32_t CooldownTimeSeconds = -1;
  /// Empty: that of the category.
  std::string RewardOverrideID;

  CategorizedMission() : CopiedByValue(CLASS_ID) {}
  void Describe(Fields& fields) override;
};
