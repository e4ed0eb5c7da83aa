/*
 * Opens test scenes, either in place of the current scene or on top of it, and leaves them with a
 * close button. Both ways of opening close the debug menu first.
 */
#include "debug/menu/DebugScenes.h"

#include <algorithm>

#include "context/KQConstants.h"
#include "debug/menu/DebugPopup.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/resources/ObjectLink.h"
#include "presentation/scenes/BaseSceneTransitionController.h"

void DebugSceneExit::Describe(Fields& fields) {
  fields("CloseButton", CloseButton, FieldRule::Required);
}

void DebugSceneExit::OnCreate() {
  CloseButton->Clicked.ListenForever([this] { Leave(); });
}

void DebugSceneExit::Open(const std::string& scene) {
  DebugPopup::CloseAll();
  Engine::Current().GetScenes().LoadAsync(scene);
}

void DebugSceneExit::OpenOver(const std::string& scene) {
  DebugPopup::CloseAll();
  Scenes& scenes = Engine::Current().GetScenes();
  // A scene that can be activated is already loaded and is reused, so no second copy is added.
  if (!scenes.SetActive(scene)) scenes.LoadAsync(scene, true);
}

void DebugSceneExit::Leave() {
  Scenes& scenes = GetEngine().GetScenes();
  const std::string own = Object().GetScene()->Name;
  // Takes the first loaded scene with another name. There is none after Open, so the map is loaded
  // then.
  const auto below = std::ranges::find_if(scenes.All(), [&](const auto& one) { return one->Name != own; });
  if (below == scenes.All().end())
    return BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
  // The other scene becomes active before this one is unloaded, so the active scene is never the
  // one being removed.
  scenes.SetActive((*below)->Name);
  scenes.Unload(own);
}
