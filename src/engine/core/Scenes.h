#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/Signal.h"

class Engine;
class EngineObject;
class ResourceRequest;

/// A loaded scene: its name and top-level objects. Owned by `Scenes`.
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

  /// Replaces all scenes, but keeps persistent objects. If isAdditive is set, the scene is added and the
  /// active scene doesn't change, unless a handler of the new objects unloads it or activates another one. If
  /// there is no such scene, logs an error, keeps the current scenes and returns false.
  bool Load(const std::string& name, bool isAdditive = false);
  /// Queues the scene. Queued scenes are loaded once a frame, before coroutines and `OnFrame`.
  std::shared_ptr<ResourceRequest> LoadAsync(const std::string& name, bool isAdditive = false);
  void Unload(const std::string& name);

  /// Initially an empty scene without a name.
  Scene& Active() const { return *_active; }
  Scene* Find(const std::string& name) const;
  bool SetActive(const std::string& name);
  const std::vector<std::unique_ptr<Scene>>& All() const { return _all; }

  /// Arguments: names of the previous and the new active scene. Sent after the new scene's objects were
  /// created.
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
  /// Scenes unloaded in this frame. Destroyed objects may still refer to them.
  std::vector<std::unique_ptr<Scene>> _ended;
  Scene* _active = nullptr;
};
