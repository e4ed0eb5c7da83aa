/*
 * Delays callbacks until the template packs of the scene are loaded. Loaders register themselves,
 * `OnFrame` polls them and sets a shared flag, and coroutines started by the static functions wait
 * for that flag. Adding an unfinished loader or reloading the scene clears it again. Separately,
 * `SceneBeganLoading` stores the start time which `SceneEndedLoading` and `ReportTime` need, so it
 * must be called first.
 */
#include "presentation/scenes/BaseSceneContentLoader.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "presentation/scenes/DynamicPrefabLoader.h"

namespace {

const Logger logger("BaseSceneContentLoader");

/// The coroutine belongs to the scene controller and ends with it, so the pointer stays valid.
Routine RunWhenLoaded(BaseSceneContentLoader* scene, bool waitsFirst, std::function<void()> callback) {
  // If everything is loaded already, the loop below doesn't wait at all. This pause keeps the
  // callback from running inside the caller.
  if (waitsFirst) co_await Seconds(0);
  while (!scene->HasLoadedDynamicPrefabs()) co_await Seconds(0.01);
  SafeInvoke(callback);
}

}  // namespace

BaseSceneContentLoader* BaseSceneContentLoader::GetLoader() {
  return Engine::Exists() ? Engine::Current().FindComponent<BaseSceneContentLoader>() : nullptr;
}

void BaseSceneContentLoader::AddLoader(DynamicPrefabLoader& loader) {
  BaseSceneContentLoader* scene = GetLoader();
  if (!scene) return;
  // A loader may be added repeatedly, but is listed once.
  if (std::find(scene->_loaders.begin(), scene->_loaders.end(), &loader) == scene->_loaders.end()) {
    scene->_loaders.push_back(&loader);
  }
  // Also needed for a loader that is already in the list, because it may have just started to load.
  if (!loader.IsLoaded()) scene->_hasLoadedDynamicPrefabs = false;
}

void BaseSceneContentLoader::RemoveLoader(DynamicPrefabLoader& loader) {
  if (BaseSceneContentLoader* scene = GetLoader()) std::erase(scene->_loaders, &loader);
}

void BaseSceneContentLoader::DoOnLoadOfScene(Action callback) {
  BaseSceneContentLoader* scene = GetLoader();
  if (!scene) return SafeInvoke(callback);
  scene->StartRoutine(RunWhenLoaded(scene, true, std::move(callback)));
}

void BaseSceneContentLoader::WaitOnDynamicPrefabs(Action callback) {
  BaseSceneContentLoader* scene = GetLoader();
  if (!scene) return SafeInvoke(callback);
  scene->StartRoutine(RunWhenLoaded(scene, false, std::move(callback)));
}

void BaseSceneContentLoader::ReloadThisScene(Action callback) {
  BaseSceneContentLoader* scene = GetLoader();
  if (!scene) return SafeInvoke(callback);
  const std::string name = Engine::Current().GetScenes().Active().Name;
  // Iterates over a copy, because a loader that adds or removes itself meanwhile would change the
  // list.
  for (DynamicPrefabLoader* loader : std::vector(scene->_loaders)) loader->ReloadOnScene(name);
  // Cleared even if no loader has anything new to load; the next check in `OnFrame` then sets it
  // again.
  scene->_hasLoadedDynamicPrefabs = false;
  scene->StartRoutine(RunWhenLoaded(scene, true, std::move(callback)));
}

void BaseSceneContentLoader::OnFrame() {
  const FrameTime& time = GetEngine().Time();
  if (ShouldReportLag() && time.UnscaledDelta > LagReportSeconds()) {
    logger.Trace("LAG: {} ({})", time.UnscaledDelta, ApplicationLifecycle::GetElapsed());
  }
  CheckIfDynamicPrefabsLoaded();
}

bool BaseSceneContentLoader::CheckIfDynamicPrefabsLoaded() {
  // Once set, the flag stays until `AddLoader` or `ReloadThisScene` clears it, so later frames
  // skip the loop.
  if (_hasLoadedDynamicPrefabs) return true;
  bool isLoaded = true;
  for (DynamicPrefabLoader* loader : std::vector(_loaders)) {
    // Loaders that were never started must not block the scene.
    if (!loader->DidStart() || loader->IsLoaded()) continue;
    loader->CheckIsFinishedLoading();
    // Also applies if the loader finishes in the call above. With one loader done and another
    // finishing now, this check returns false and the next one true. An empty list counts as
    // loaded.
    isLoaded = false;
  }
  return _hasLoadedDynamicPrefabs = isLoaded;
}

void BaseSceneContentLoader::OnDestroy() {
  _loaders.clear();
}

float BaseSceneContentLoader::SecondsSinceStart() const {
  // Milliseconds to seconds: a start at 12000 and a current value of 14500 give 2.5.
  return (ApplicationLifecycle::GetElapsed() - _loadStartTime) / 1000;
}

void BaseSceneContentLoader::SceneBeganLoading() {
  _loadStartTime = ApplicationLifecycle::GetElapsed();
}

void BaseSceneContentLoader::SceneEndedLoading() {
  const float seconds = SecondsSinceStart();
  const std::string name = GetClassName();
  logger.Info("SCENE LOAD | {} {}s ({})", name, seconds, ApplicationLifecycle::GetElapsed());
  using Parameters = BaseAnalytics::Parameters;
  // `LastSceneLoaded` still names the previous scene here, which is reported as the entry point.
  // It must not be updated before this call.
  AnalyticsEventService::Send(BaseAnalytics::Events::SceneLoaded, {{Parameters::EntryPoint, LastSceneLoaded},
                                                                   {Parameters::Source, name},
                                                                   {Parameters::Quantity, double{seconds}},
                                                                   {Parameters::Value, double{seconds}}});
  LastSceneLoaded = name;
}

void BaseSceneContentLoader::ReportTime(const std::string& step) {
  logger.Trace("Timer | {} | {} {}s ({})", GetClassName(), step, SecondsSinceStart(),
               ApplicationLifecycle::GetElapsed());
}
