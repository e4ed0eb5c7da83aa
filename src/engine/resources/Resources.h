#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/resources/Resource.h"
#include "framework/core/OrderedMap.h"

class Engine;

/// Progress and result of an asynchronous load.
class ResourceRequest {
 public:
  float Progress() const { return _progress; }
  bool IsDone() const { return _progress >= 1; }
  /// Null until the load is complete, and for scenes and missing resources.
  template <class T>
  std::shared_ptr<T> Result() const {
    return std::dynamic_pointer_cast<T>(_result);
  }

 private:
  friend class Resources;
  friend class Scenes;
  float _progress = 0;
  std::shared_ptr<Resource> _result;
};

/// Loads and shares the resources of the data folder. Owned by the engine. Main thread only.
class Resources {
 public:
  /// Returns null if there is no resource with this name. Errors in files are logged by the loader.
  using Loader = std::function<std::shared_ptr<Resource>(const std::string& name)>;

  explicit Resources(Engine& engine);

  const std::string& DataFolder() const;
  const std::string& PersistentFolder() const;

  /// Adds a kind of resource, such as sprites. label: name in messages, for example "sprite".
  template <class T>
  void AddKind(std::string label, Loader loader) {
    _kinds.Set(typeid(T), Kind{std::move(label), std::move(loader), {}});
  }
  /// Loads the resource, or returns it from the cache. Returns null if it is missing.
  template <class T>
  std::shared_ptr<T> Load(const std::string& name) {
    return std::dynamic_pointer_cast<T>(Load(typeid(T), name, true));
  }
  /// Like `Load`, but logs no error if the resource is missing.
  template <class T>
  std::shared_ptr<T> Find(const std::string& name) {
    return std::dynamic_pointer_cast<T>(Load(typeid(T), name, false));
  }
  std::shared_ptr<Resource> Load(std::type_index kind, const std::string& name, bool isNeeded);
  /// For messages.
  const std::string& KindLabel(std::type_index kind) const { return _kinds.At(kind).Label; }
  /// Queues the resource for loading. After a few milliseconds of loading, the rest of the queue waits for
  /// the next frame.
  template <class T>
  std::shared_ptr<ResourceRequest> LoadAsync(const std::string& name) {
    return LoadAsync(typeid(T), name);
  }
  std::shared_ptr<ResourceRequest> LoadAsync(std::type_index kind, const std::string& name);
  /// Frees resources without other users. Returns their number.
  int FreeUnused();

  /// Returns a text file below the data folder or an extra data folder, by its path without extension (.json,
  /// .txt or .csv).
  std::optional<std::string> LoadText(const std::string& path) const;

 private:
  friend class Engine;
  struct Kind {
    std::string Label;
    Loader Make;
    /// Null for names that are known to be missing.
    OrderedMap<std::string, std::shared_ptr<Resource>> Loaded;
  };
  struct Pending {
    std::type_index Kind;
    std::string Name;
    std::shared_ptr<ResourceRequest> Request;
  };
  void LoadRequested();

  Engine& _engine;
  OrderedMap<std::type_index, Kind> _kinds;
  std::vector<Pending> _pending;
};
