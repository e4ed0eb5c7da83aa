/*
 * Builds the converters that create prerequisites, objectives and missions from mission data. Each
 * function makes its converter and then registers the concrete classes with it, so a class that
 * can occur in the data has to be added to the function for its base type.
 */
#include "guidance/missions/KQMissionConfiguration.h"

#include "guidance/missions/Objectives.h"
#include "guidance/missions/Prerequisites.h"
#include "guidance/missions/model/Mission.h"

std::shared_ptr<const BaseProfileConverter> KQMissionConfiguration::PrerequisiteConverter() {
  // Extends the converter that MakePrerequisiteConverter supplies, while the two functions below
  // start from an empty ClassIdJsonConverter.
  auto converter = MakePrerequisiteConverter();
  converter->AddClassIdConverter<NegateablePrerequisite>();
  converter->AddClassIdConverter<FBConnectedPrereq>();
  converter->AddClassIdConverter<IsInLevelPrereq>();
  converter->AddClassIdConverter<LevelModePrereq>();
  return converter;
}

std::shared_ptr<const BaseProfileConverter> KQMissionConfiguration::ObjectiveConverter() {
  auto converter = std::make_shared<ClassIdJsonConverter<Objective>>();
  converter->AddClassIdConverter<DebugObjective>();
  converter->AddClassIdConverter<BreakElementsObjective>();
  converter->AddClassIdConverter<FormPowerupsObjective>();
  converter->AddClassIdConverter<FormCombosObjective>();
  converter->AddClassIdConverter<ServeCustomersObjective>();
  converter->AddClassIdConverter<FinishLevelWithMovesObjective>();
  converter->AddClassIdConverter<CompleteWorldObjective>();
  converter->AddClassIdConverter<StarsInWorldObjective>();
  converter->AddClassIdConverter<AskOrSendLivesObjective>();
  converter->AddClassIdConverter<ConnectToFBObjective>();
  converter->AddClassIdConverter<StateBasedObjective>();
  converter->AddClassIdConverter<CollectAnyRewardObjective>();
  return converter;
}

std::shared_ptr<const BaseProfileConverter> KQMissionConfiguration::MissionConverter() {
  auto converter = std::make_shared<ClassIdJsonConverter<Mission>>();
  // Mission is the base type of this converter and also a class that can be created itself, so it
  // has its own entry.
  converter->AddClassIdConverter<Mission>();
  // MissionLifecycle recognizes this type by a dynamic_cast and then sends its Category to
  // analytics.
  converter->AddClassIdConverter<CategorizedMission>();
  return converter;
}
