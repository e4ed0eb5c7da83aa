#pragma once

#include <memory>
#include <vector>

#include "engine/core/EngineObject.h"

class RequiredLevelDataProfile;

/// The game's one place to find what designers made: pictures of elements and presets, backgrounds,
/// skeletons, panels. It lives across scenes and holds the packs that the active scene wants.
class ContentAccessor : public Component {
 public:
  static constexpr const char* ClassName = "ContentAccessor";
  /// Null before there is one.
  static ContentAccessor* Instance();

  /// The first loaded content of that class, in the order of the packs; null when none is loaded.
  template <class T>
  T* GetContent() const {
    for (EngineObject* object : LoadedObjects()) {
      if (T* found = object->GetComponent<T>()) return found;
    }
    return nullptr;
  }
  std::vector<EngineObject*> LoadedObjects() const;

  /// The presets that all levels share, once a level was loaded.
  std::shared_ptr<const RequiredLevelDataProfile> Data;
};

/// Base of contents whose data stands in their template and is prepared when they are created.
class PrefabContent : public Component {
 public:
  virtual bool IsDataAvailable() const = 0;
  virtual void LoadInstance() = 0;
  virtual void ReloadSets() = 0;

 protected:
  void OnCreate() override;
};
