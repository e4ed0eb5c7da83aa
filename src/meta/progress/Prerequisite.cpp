#include "meta/progress/Prerequisite.h"

#include "context/ApplicationContext.h"
#include "framework/core/Log.h"
#include "meta/catalogue/NodeLocation.h"
#include "meta/player/PlayerManager.h"

std::shared_ptr<const BaseProfileConverter> Prerequisite::MakeConverter() {
  auto converter = std::make_shared<ClassIdJsonConverter<Prerequisite>>();
  converter->AddClassIdConverter<LevelUnlockedPrereq>();
  return converter;
}

bool LevelUnlockedPrereq::Evaluate() const {
  const auto* context = ApplicationContext::Instance();
  if (!context || !context->PlayerManager) return false;
  try {
    return context->PlayerManager->UniverseProgressModule.HasUnlockedLinearPathLevel(LevelLocation(LevelId));
  } catch (const std::invalid_argument& error) {
    Logger("LevelUnlockedPrereq").Error("{}", error.what());
    return true;
  }
}
