#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/Signal.h"

class Engine;
class EngineObject;
class ResourceRequest;

/// A loaded scene: a name and its topmost objects. Owned by `Scenes`.
class Scene {
 public:
  explicit Scene(std::string name) : Name(std::move(name)) {}
  std::string Name;
  const std::vector<EngineObject*>& Roots() const { return _roots; }

 private:
  friend class Engine;
  friend class EngineObject;
  friend class Scenes;
  std::vector<EngineObject*> _roots;
};

/// Loads scenes, which are templates under "scenes/" in the data folder. Owned by the engine.
class Scenes {
 public:
  explicit Scenes(Engine& engine);
  ~Scenes();

  /// Replaces all scenes but for the objects kept across scenes. Additive: stands beside them, the active
  /// scene stays. False and a logged error, with the old scene kept, when there is no such scene.
  bool Load(const std::string& name, bool isAdditive = false);
  /// The same at the start of a later frame, once its file is read.
  std::shared_ptr<ResourceRequest> LoadAsync(const std::string& name, bool isAdditive = false);
  void Unload(const std::string& name);

  /// There is always one; at first an empty one without a name.
  Scene& Active() const { return *_active; }
  Scene* Find(const std::string& name) const;
  bool SetActive(const std::string& name);
  const std::vector<std::unique_ptr<Scene>>& All() const { return _all; }

  /// The names of the previous and the next active scene; after the next one's objects are made.
  Signal<const std::string&, const std::string&> ActiveChanged;

 private:
  friend class Engine;
  void Clear(Scene& scene);
  void LoadRequested();

  struct Request {
    std::string Name;
    bool IsAdditive;
    std::shared_ptr<ResourceRequest> Progress;
  };
  Engine& _engine;
  std::vector<std::unique_ptr<Scene>> _all;
  std::vector<Request> _requests;
  /// Unloaded in this frame; destroyed objects may still be asked for them.
  std::vector<std::unique_ptr<Scene>> _ended;
  Scene* _active = nullptr;
};
