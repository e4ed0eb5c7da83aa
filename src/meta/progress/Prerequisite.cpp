/*
 * Evaluates conditions on main path levels by passing the stored level id to a query of the
 * player's UniverseProgressModule, chosen by member pointer, and registers both condition classes
 * with the converter that reads them by class id.
 */
#include "meta/progress/Prerequisite.h"

#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "meta/catalogue/NodeLocation.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/UniverseProgressModule.h"

namespace {

using Question = bool (UniverseProgressModule::*)(const LevelLocation&) const;

/// Invalid ids count as met, so that an error in the data doesn't lock anything permanently.
bool Ask(Question question, const std::string& levelId) {
  // Covers both the conversion of the id and the query, so a std::invalid_argument from either one
  // is logged and the condition counts as met. Other exceptions reach the caller.
  try {
    return (Services::Need<PlayerManager>().UniverseProgressModule.*question)(LevelLocation(levelId));
  } catch (const std::invalid_argument& error) {
    Logger("LevelTypePrerequisite").Error("{}", error.what());
    return true;
  }
}

}  // namespace

bool LevelUnlockedPrereq::Evaluate() const {
  return Ask(&UniverseProgressModule::HasUnlockedLinearPathLevel, LevelId);
}

bool LevelCompletedPrereq::Evaluate() const {
  return Ask(&UniverseProgressModule::HasCompletedLinearPathLevel, LevelId);
}

std::shared_ptr<ClassIdJsonConverter<Prerequisite>> MakePrerequisiteConverter() {
  auto converter = std::make_shared<ClassIdJsonConverter<Prerequisite>>();
  converter->AddClassIdConverter<LevelUnlockedPrereq>();
  converter->AddClassIdConverter<LevelCompletedPrereq>();
  return converter;
}
