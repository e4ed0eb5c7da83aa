/*
 * Converts levels between setups and reads the data common to all levels.
 */
#include "level/engine/profiles/LevelProfileParser.h"

std::shared_ptr<LevelProfile> LevelProfileParser::ConvertLevelToSessionSetup(
    const LevelProfile& profile, std::shared_ptr<const SessionSetup> conversionSetup) const {
  // The empty text asks for a new level of the target setup's class, which then receives the old
  // level's data.
  std::shared_ptr<LevelProfile> converted = MakeProfileOfType(std::move(conversionSetup), "", true);
  if (converted) converted->ReplaceDataWithProfile(profile);
  return converted;
}

std::shared_ptr<RequiredLevelDataProfile> GlobalProfileParser::Import(const std::string& text) const {
  return ImportProfile<RequiredLevelDataProfile>(text);
}
