#pragma once

#include "framework/profiles/ProfileConverter.h"
#include "guidance/missions/model/Mission.h"
#include "guidance/narrative/NarrativeSequence.h"
#include "presentation/skeletons/StaticSpineCharacter.h"

class StoryMissionProgress;

/// What players know as a delivery. Designers' data, which isn't changed once read.
class StoryMission : public CopiedProfile<StoryMission> {
 public:
  using MakeId = std::function<std::string()>;

  std::string UniqueID;
  /// Also its name in analytics.
  std::string DesignNotes = "Put Designer notes here";
  /// Never offered again once it has ended.
  bool OnceOnly = false;
  PrerequisiteList UnlockRequirements;

  virtual bool IsValid() const = 0;
  /// At its start. What it holds of this definition is a copy, so that a delivery outlives its withdrawal.
  virtual std::shared_ptr<StoryMissionProgress> CreateProgress() const = 0;
  bool CanUnlock() const { return Prerequisite::AllAreTrue(UnlockRequirements); }
  /// For authors: a copy with new ids.
  virtual std::shared_ptr<StoryMission> Clone(const MakeId& makeId) const;
  void Describe(Fields& fields) override;

  /// Chooses the class when data is read.
  static std::shared_ptr<const BaseProfileConverter> MakeConverter();

 protected:
  using CopiedProfile::CopiedProfile;
};

/// The chat before a task.
class MissionNarrativeSequence : public CopiedByValue<MissionNarrativeSequence, NarrativeSequence> {
 public:
  static constexpr const char* CLASS_ID = "MissionNarrativeSequence";
  MissionNarrativeSequence() : CopiedByValue(CLASS_ID) {}
};

/// One task of a delivery.
class NarrativeMission : public Describable {
 public:
  int32_t Index = 0;
  std::shared_ptr<const ::Mission> Mission;
  /// May be null.
  std::shared_ptr<const MissionNarrativeSequence> NarrativeIntro;
  /// What the delivery's character says when the task is done; may be empty.
  LocalizedText Thanks;

  bool IsValid() const { return Index >= 0 && Mission && Mission->IsValid(); }
  void Describe(Fields& fields) override;
};

/// Tasks that are done one after the other, within one time.
class ChainMission : public CopiedByValue<ChainMission, StoryMission> {
 public:
  static constexpr const char* CLASS_ID = "ChainMission";

  LocalizedText DisplayTitle;
  int32_t MinutesAllowedToCompleteChain = 0;
  std::optional<StaticSpineCharacterDisplayData> CharacterData;
  std::vector<NarrativeMission> NarrativeMissions;

  ChainMission() : CopiedByValue(CLASS_ID) {}
  bool IsValid() const override;
  std::shared_ptr<StoryMissionProgress> CreateProgress() const override;
  std::shared_ptr<StoryMission> Clone(const MakeId& makeId) const override;
  void Describe(Fields& fields) override;
};

/// Chains one after the other, each with a time of its own.
class ChainedMissionSequence : public CopiedByValue<ChainedMissionSequence, StoryMission> {
 public:
  static constexpr const char* CLASS_ID = "ChainedMissionSequence";
  std::vector<std::shared_ptr<const ChainMission>> ChainedMissions;

  ChainedMissionSequence() : CopiedByValue(CLASS_ID) {}
  bool IsValid() const override;
  std::shared_ptr<StoryMissionProgress> CreateProgress() const override;
  std::shared_ptr<StoryMission> Clone(const MakeId& makeId) const override;
  void Describe(Fields& fields) override;
};
