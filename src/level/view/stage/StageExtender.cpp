/*
 * Finds the stage option whose session type equals the given id, loads its template if it has none
 * yet and builds the stage view under ParentContainer. An id without an option, or a template that
 * can't be loaded, leaves StageView as it was.
 */
#include "level/view/stage/StageExtender.h"

#include "engine/core/Engine.h"
#include "engine/resources/Resources.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/core/Log.h"

namespace {
const Logger logger("StageExtender");
}

void StageContainer::Describe(Fields& fields) {
  fields("SessionType", SessionType);
  fields("PrefabPath", PrefabPath);
  fields("PrefabStageView", PrefabStageView);
}

void StageExtender::Describe(Fields& fields) {
  fields("StageOptions", StageOptions);
  fields("ParentContainer", ParentContainer);
}

void StageExtender::LoadStageForLevel(const std::string& sessionId) {
  const auto option = std::ranges::find(StageOptions, sessionId, &StageContainer::SessionType);
  if (option == StageOptions.end()) return;
  if (!option->PrefabStageView) {
    // The loaded template is kept in the option, so a later call for the same kind skips the load.
    option->PrefabStageView = Engine::Current().GetResources().Load<ObjectTemplate>(option->PrefabPath);
  }
  // The loader has logged the reason. The level is played without its stage.
  if (!option->PrefabStageView) return;
  StageView = HelperEngine::MakeFromPrefab(*option->PrefabStageView, ParentContainer.Get(), true)
                  .GetComponent<::StageView>();
  if (!StageView) logger.Error("the stage template of {0} has no stage view: no customers come", sessionId);
}
