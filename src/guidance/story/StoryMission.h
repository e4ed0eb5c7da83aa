#pragma once

#include "framework/profiles/ProfileConverter.h"
#include "guidance/missions/model/Mission.h"
#include "guidance/narrative/NarrativeSequence.h"
#include "presentation/skeletons/StaticSpineCharacter.h"

class StoryMissionProgress;

/// Definition of a delivery. Immutable after loading.
class StoryMission : public CopiedProfile<StoryMission> {
 public:
  using MakeId = std::function<std::string()>;

  std::string UniqueID;
  /// Notes for designers. Also used as the delivery's name in analytics.
  std::string DesignNotes = "Put Designer notes here";
  /// Not offered again after it has ended.
  bool OnceOnly = false;
  PrerequisiteList UnlockRequirements;

  virtual bool IsValid() const = 0;
  /// Called at the start of a delivery. The progress contains a copy of this definition, so it remains valid
  /// if the delivery is removed from the content.
  virtual std::shared_ptr<StoryMissionProgress> CreateProgress() const = 0;
  bool CanUnlock() const { return Prerequisite::AllAreTrue(UnlockRequirements); }
  /// For editors: copies the delivery with new ids.
  virtual std::shared_ptr<StoryMission> Clone(const MakeId& makeId) const;
  void Describe(Fields& fields) override;

  /// Returns a JSON converter for the subclasses of `StoryMission`.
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

/// A task of a delivery.
class NarrativeMission : public Describable {
 public:
  int32_t Index = 0;
  std::shared_ptr<const ::Mission> Mission;
  /// May be null.
  std::shared_ptr<const MissionNarrativeSequence> NarrativeIntro;
  /// Said by the delivery's character after the task. May be empty.
  LocalizedText Thanks;

  bool IsValid() const { return Index >= 0 && Mission && Mission->IsValid(); }
  void Describe(Fields& fields) override;
};

/// Tasks to be completed in sequence within a common time limit.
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

/// Chains in sequence, each with its own time limit.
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
