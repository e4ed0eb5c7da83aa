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

/// An asynchronous load. Poll it once a frame.
class ResourceRequest {
 public:
  float Progress() const { return _progress; }
  bool IsDone() const { return _progress >= 1; }
  /// Null until it is done, and after that when there is no such resource.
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

/// Finds and shares what the data folder holds. Owned by the engine. Main thread only.
class Resources {
 public:
  /// Reads the resource, or returns null when there is none by that name. What is broken is logged by the
  /// loader with file and place.
  using Loader = std::function<std::shared_ptr<Resource>(const std::string& name)>;

  explicit Resources(Engine& engine);

  const std::string& DataFolder() const;
  const std::string& PersistentFolder() const;

  /// Teaches it a kind, such as sprites. The label stands in messages: "sprite".
  template <class T>
  void AddKind(std::string label, Loader loader) {
    _kinds.Set(typeid(T), Kind{std::move(label), std::move(loader), {}});
  }
  /// Shared with earlier loads of the name. Missing: null, and one logged error a name.
  template <class T>
  std::shared_ptr<T> Load(const std::string& name) {
    return std::dynamic_pointer_cast<T>(Load(typeid(T), name, true));
  }
  /// The same, but missing is no error.
  template <class T>
  std::shared_ptr<T> Find(const std::string& name) {
    return std::dynamic_pointer_cast<T>(Load(typeid(T), name, false));
  }
  std::shared_ptr<Resource> Load(std::type_index kind, const std::string& name, bool isNeeded);
  /// For messages.
  const std::string& KindLabel(std::type_index kind) const { return _kinds.At(kind).Label; }
  /// Loads in a later frame, a few milliseconds of them in each.
  template <class T>
  std::shared_ptr<ResourceRequest> LoadAsync(const std::string& name) {
    return LoadAsync(typeid(T), name);
  }
  std::shared_ptr<ResourceRequest> LoadAsync(std::type_index kind, const std::string& name);
  /// Drops what nobody else holds; says how many.
  int FreeUnused();

  /// The text file at this path without extension (.json, .txt or .csv), below the data folder.
  std::optional<std::string> LoadText(const std::string& path) const;

 private:
  friend class Engine;
  struct Kind {
    std::string Label;
    Loader Make;
    /// Null for names known to be missing.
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
