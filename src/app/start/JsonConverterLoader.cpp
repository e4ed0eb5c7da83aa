/*
 * Hands the converters of the game's subsystems to ProfileParser, covering missions, live-ops
 * events, tutorials, story, player data, the catalogue, level profiles and recordings. The
 * registrations follow the order of the source. Because an earlier converter wins over a later one
 * for the same class, a general converter placed too early would take classes meant for a more
 * specific one.
 */
#include "app/start/JsonConverterLoader.h"

#include "framework/content/LiveOpsVariableParser.h"
#include "guidance/missions/KQMissionConfiguration.h"
#include "guidance/story/StoryConverters.h"
#include "level/rules/ai/KQAutoPlayRecording.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "liveops/events/KQLiveOpsConfig.h"
#include "meta/catalogue/UniverseLoader.h"
#include "meta/player/PlayerData.h"
#include "ui/drawer/OpenDeliveriesNavigatorWindowLiveOpsPromptAction.h"
#include "ui/tutorials/TutorialExtensionOptions.h"

// The first converter that claims a class serves it.
void JsonConverterLoader::Load(const LiveOpsVariableParser& contents) {
  ProfileParser::AddConverter(KQMissionConfiguration::ObjectiveConverter());
  ProfileParser::AddConverter(KQMissionConfiguration::PrerequisiteConverter());
  ProfileParser::AddConverter(KQMissionConfiguration::MissionConverter());
  const KQLiveOpsConfig events;
  // Extends ActionConverter before events.Converters() is read below, so the prompt action is
  // known when that set is registered. The const local allows this because the converter is
  // reached through a pointer.
  events.ActionConverter->AddClassIdConverter<OpenDeliveriesNavigatorWindowLiveOpsPromptAction>();
  ProfileParser::AddConverters(events.Converters());
  ProfileParser::AddConverters(TutorialExtensionOptions::MakeConverters());
  ProfileParser::AddConverters(StoryConverters::All());
  ProfileParser::AddConverters(PlayerData::MakeConverters());
  ProfileParser::AddConverter(contents.ProfileConverters());
  ProfileParser::AddConverters(KQUniverseLoader::MakeConverters());
  ProfileParser::AddConverters(KQLevelProfileParser::Instance().MakeConverters());
  ProfileParser::AddConverter(KQInputEventProfileParser().MakeConverter());
  ProfileParser::AddConverter(
      std::make_shared<CustomSubClassConverter<AutoPlayGroupRecording, KQAutoPlayGroupRecording>>());
  ProfileParser::AddConverter(
      std::make_shared<CustomSubClassConverter<AutoPlayLevelRecording, KQAutoPlayLevelRecording>>());
}
