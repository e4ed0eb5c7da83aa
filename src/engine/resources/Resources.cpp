/*
 * Caches resources by kind and name, so that users of a name share one object until only the cache
 * still holds it. Direct calls to `Load` run the loader of the kind at once, while asynchronous
 * requests wait in `_pending` until `LoadRequested` passes them to the same `Load`, oldest first.
 * A kind must be added before it is asked for. Text files bypass the cache.
 */
#include "engine/resources/Resources.h"

#include "engine/core/Engine.h"
#include "framework/core/Log.h"
#include "framework/resources/TextResources.h"

namespace {
const Logger logger("Resources");
}

Resources::Resources(Engine& engine) : _engine(engine) {}

const std::string& Resources::DataFolder() const {
  return _engine.Options().DataFolder;
}
const std::string& Resources::PersistentFolder() const {
  return _engine.Options().PersistentFolder;
}

std::shared_ptr<Resource> Resources::Load(std::type_index type, const std::string& name, bool isNeeded) {
  Kind* kind = _kinds.Find(type);
  if (!kind) throw std::logic_error("a kind of resource is asked for before it was added");
  std::shared_ptr<Resource>* known = kind->Loaded.Find(name);
  if (!known) {
    // Copied, since `_kinds` may change while the loader runs.
    const Loader make = kind->Make;
    std::shared_ptr<Resource> made = make(name);
    if (made) made->ResourceName = name;
    // Looked up again, since the loader may have changed `_kinds` and left the old pointer
    // dangling.
    kind = _kinds.Find(type);
    // Null is stored too, so a later call for a missing name returns here without running the
    // loader again.
    kind->Loaded.Set(name, made);
    if (!made && isNeeded) logger.Error("there is no {} '{}'", kind->Label, name);
    return made;
  }
  return *known;
}

std::shared_ptr<ResourceRequest> Resources::LoadAsync(std::type_index kind, const std::string& name) {
  auto request = std::make_shared<ResourceRequest>();
  _pending.push_back({kind, name, request});
  return request;
}

void Resources::LoadRequested() {
  const double start = _engine.Options().Clock();
  // The 4 ms are checked only between items, so one slow resource can exceed them.
  while (!_pending.empty() && _engine.Options().Clock() - start < 0.004) {
    const Pending next = _pending.front();
    // Removed before loading, so the queue is consistent if the loader adds requests.
    _pending.erase(_pending.begin());
    next.Request->_result = Load(next.Kind, next.Name, true);
    next.Request->_progress = 1;
  }
}

int Resources::FreeUnused() {
  int freed = 0;
  bool isAgain = true;
  // Freed resources may have been the last users of others.
  while (isAgain) {
    isAgain = false;
    for (auto& [type, kind] : _kinds) {
      for (const std::string& name : kind.Loaded.Keys()) {
        std::shared_ptr<Resource>& held = *kind.Loaded.Find(name);
        // A count of 1 is the cache itself. Null entries have a count of 0 and are dropped without
        // being counted, so missing names are tried again at the next load.
        if (held.use_count() > 1) continue;
        if (held) {
          ++freed;
          isAgain = true;
        }
        kind.Loaded.Remove(name);
      }
    }
  }
  return freed;
}

std::optional<std::string> Resources::LoadText(const std::string& path) const {
  std::vector<std::string> folders = _engine.Options().ExtraDataFolders;
  folders.push_back(DataFolder());
  return TextResources::LoadFrom(folders, path);
}
