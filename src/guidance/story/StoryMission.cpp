/*
 * Validates, clones and describes deliveries, and creates the progress with which they are played.
 * A delivery is either a chain of tasks or a sequence of chains, and the sequence passes
 * validation and cloning down to its chains. One invalid task makes the whole delivery invalid.
 * Cloning asks for a new id at each level that has one.
 */
#include "guidance/story/StoryMission.h"

#include "guidance/story/ChainMissionProgress.h"

std::shared_ptr<StoryMission> StoryMission::Clone(const MakeId& makeId) const {
  // Copy has to return an object of the actual subclass, because the overrides cast the result
  // down without a check.
  auto clone = Copy();
  clone->UniqueID = makeId();
  return clone;
}

void StoryMission::Describe(Fields& fields) {
  CopiedProfile::Describe(fields);
  fields("UniqueID", UniqueID);
  fields("DesignNotes", DesignNotes);
  fields("OnceOnly", OnceOnly);
  fields("UnlockRequirements", UnlockRequirements);
}

std::shared_ptr<const BaseProfileConverter> StoryMission::MakeConverter() {
  auto converter = std::make_shared<ClassIdJsonConverter<StoryMission>>();
  converter->AddClassIdConverter<ChainMission>();
  converter->AddClassIdConverter<ChainedMissionSequence>();
  return converter;
}

void NarrativeMission::Describe(Fields& fields) {
  fields("Index", Index);
  fields("Mission", Mission);
  fields("NarrativeIntro", NarrativeIntro);
  fields("Thanks", Thanks);
}

bool ChainMission::IsValid() const {
  // The default of 0 minutes is invalid, as such a chain would be out of time as soon as it
  // started. The check for an empty list is needed because all_of returns true for one.
  return !DisplayTitle.DefaultTitle.empty() && MinutesAllowedToCompleteChain >= 1 &&
         !NarrativeMissions.empty() &&
         std::all_of(NarrativeMissions.begin(), NarrativeMissions.end(),
                     [](const NarrativeMission& task) { return task.IsValid(); });
}

std::shared_ptr<StoryMissionProgress> ChainMission::CreateProgress() const {
  return ChainMissionProgress::MakeProgress(*this);
}

std::shared_ptr<StoryMission> ChainMission::Clone(const MakeId& makeId) const {
  auto clone = std::static_pointer_cast<ChainMission>(StoryMission::Clone(makeId));
  for (NarrativeMission& task : clone->NarrativeMissions) {
    if (!task.Mission) continue;
    // The copied task still shares its mission with the source, so the mission is copied before
    // its id changes.
    const auto mission = task.Mission->Copy();
    mission->UniqueID = makeId();
    task.Mission = mission;
  }
  return clone;
}

void ChainMission::Describe(Fields& fields) {
  StoryMission::Describe(fields);
  fields("DisplayTitle", DisplayTitle);
  fields("MinutesAllowedToCompleteChain", MinutesAllowedToCompleteChain);
  fields("CharacterData", CharacterData);
  fields("NarrativeMissions", NarrativeMissions);
}

bool ChainedMissionSequence::IsValid() const {
  return !ChainedMissions.empty() && std::all_of(ChainedMissions.begin(), ChainedMissions.end(),
                                                 [](const auto& chain) { return chain && chain->IsValid(); });
}

std::shared_ptr<StoryMissionProgress> ChainedMissionSequence::CreateProgress() const {
  return ChainedMissionSequenceProgress::MakeProgress(*this);
}

std::shared_ptr<StoryMission> ChainedMissionSequence::Clone(const MakeId& makeId) const {
  auto clone = std::static_pointer_cast<ChainedMissionSequence>(StoryMission::Clone(makeId));
  // The copied list holds the source's chains. It is refilled with clones, leaving out null
  // entries: three entries with one null become two.
  clone->ChainedMissions.clear();
  for (const auto& chain : ChainedMissions) {
    if (!chain) continue;
    clone->ChainedMissions.push_back(std::static_pointer_cast<const ChainMission>(chain->Clone(makeId)));
  }
  return clone;
}

void ChainedMissionSequence::Describe(Fields& fields) {
  StoryMission::Describe(fields);
  fields("ChainedMissions", ChainedMissions);
}
