#include "app/start/JsonConverterLoader.h"

#include "framework/content/LiveOpsVariableParser.h"
#include "level/rules/ai/KQAutoPlayRecording.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "meta/catalogue/UniverseLoader.h"
#include "meta/player/PlayerData.h"
#include "meta/progress/Prerequisite.h"

// The first converter that claims a class serves it.
void JsonConverterLoader::Load(const LiveOpsVariableParser& contents) {
  if (!ProfileParser::GetConverters().empty()) return;
  ProfileParser::AddConverter(Prerequisite::MakeConverter());
  ProfileParser::AddConverters(PlayerData::MakeConverters());
  ProfileParser::AddConverter(contents.ProfileConverter());
  ProfileParser::AddConverters(KQUniverseLoader::MakeConverters());
  ProfileParser::AddConverters(KQLevelProfileParser::Instance().MakeConverters());
  ProfileParser::AddConverter(KQInputEventProfileParser().MakeConverter());
  ProfileParser::AddConverter(
      std::make_shared<CustomSubClassConverter<AutoPlayGroupRecording, KQAutoPlayGroupRecording>>());
  ProfileParser::AddConverter(
      std::make_shared<CustomSubClassConverter<AutoPlayLevelRecording, KQAutoPlayLevelRecording>>());
}
