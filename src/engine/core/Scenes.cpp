/*
 * Keeps the list of loaded scenes and the pointer to the active one. Loading parses the template
 * first, so a failure leaves all scenes as they were, and then creates the objects while the new
 * scene is already active. Handlers that run meanwhile may load, unload or activate scenes, so
 * state is checked again after such calls. Removed scenes move to `_ended` instead of being
 * deleted.
 */
#include "engine/core/Scenes.h"

#include "engine/core/Engine.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "framework/core/Log.h"

namespace {
const Logger logger("Scenes");
}

Scenes::Scenes(Engine& engine) : _engine(engine) {
  _active = _all.emplace_back(std::make_unique<Scene>("")).get();
}

Scenes::~Scenes() = default;

bool Scenes::Load(const std::string& name, bool isAdditive) {
  const std::string file = "scenes/" + name;
  const auto text = _engine.GetResources().LoadText(file);
  if (!text) {
    logger.Error("there is no scene {}", file);
    return false;
  }
  const auto content = ObjectTemplate::Parse(_engine, file, *text);
  if (!content) return false;

  auto loaded = std::make_unique<Scene>(name);
  Scene& scene = *loaded;
  if (isAdditive) {
    _all.push_back(std::move(loaded));
    Scene* before = std::exchange(_active, &scene);
    content->InstantiateChildren();
    // A handler may have changed the active scene, or unloaded the previous one.
    if (_active != &scene) return true;
    if (std::ranges::find(_all, before, &std::unique_ptr<Scene>::get) != _all.end()) {
      _active = before;
    } else {
      // `Unload` has moved the previous scene to `_ended`, so its name can still be read here. The
      // new scene stays active, which is why the signal is sent in this case alone.
      ActiveChanged(before->Name, name);
    }
    return true;
  }
  const std::string previous = _active->Name;
  // The old scenes leave `_all` before their objects are destroyed, so handlers of these objects
  // already find the new scene as the active one.
  std::vector<std::unique_ptr<Scene>> old = std::exchange(_all, {});
  _all.push_back(std::move(loaded));
  _active = &scene;
  for (auto& ended : old) {
    Clear(*ended);
    _ended.push_back(std::move(ended));
  }
  content->InstantiateChildren();
  if (_active == &scene) ActiveChanged(previous, name);
  return true;
}

std::shared_ptr<ResourceRequest> Scenes::LoadAsync(const std::string& name, bool isAdditive) {
  auto progress = std::make_shared<ResourceRequest>();
  _requests.push_back({name, isAdditive, progress});
  return progress;
}

void Scenes::LoadRequested() {
  // Taking the whole queue first keeps the loop valid when a handler calls `LoadAsync`; such a
  // request waits for the next call.
  for (const Request& request : std::exchange(_requests, {})) {
    Load(request.Name, request.IsAdditive);
    request.Progress->_progress = 1;
  }
}

void Scenes::Clear(Scene& scene) {
  // Iterates over a copy, because destroying an object may change the scene's list.
  for (EngineObject* root : std::vector(scene._roots)) root->DestroyNow();
}

void Scenes::Unload(const std::string& name) {
  Scene* scene = Find(name);
  if (!scene || scene == _active) {
    logger.Warn("the scene '{}' is not loaded beside the active one", name);
    return;
  }
  Clear(*scene);
  // Searches again, because handlers called by `Clear` may have changed `_all`.
  const auto place =
      std::find_if(_all.begin(), _all.end(), [&](const auto& one) { return one.get() == scene; });
  if (place == _all.end()) return;
  _ended.push_back(std::move(*place));
  _all.erase(place);
}

Scene* Scenes::Find(const std::string& name) const {
  for (const auto& scene : _all) {
    if (scene->Name == name) return scene.get();
  }
  return nullptr;
}

bool Scenes::SetActive(const std::string& name) {
  Scene* next = Find(name);
  if (!next) return false;
  if (next == _active) return true;
  const std::string previous = std::exchange(_active, next)->Name;
  ActiveChanged(previous, name);
  return true;
}
