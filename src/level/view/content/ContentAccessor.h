#pragma once

#include <memory>
#include <vector>

#include "engine/core/EngineObject.h"
#include "presentation/scenes/DynamicPrefabLoader.h"

class RequiredLevelDataProfile;

/// Central access to designers' content: pictures of elements and presets, backgrounds, skeletons, panels.
/// Persists across scenes and loads the content packs that each scene needs.
class ContentAccessor : public Component {
 public:
  static constexpr const char* ClassName = "ContentAccessor";
  /// Null before it is created.
  static ContentAccessor* Instance() { return _instance.Get(); }
  void Describe(Fields& fields) override;

  /// Returns the first loaded content of this class, in the order of the packs, or null.
  template <class T>
  T* GetContent() const {
    for (const auto& pack : AvailableContent) {
      for (const auto& content : pack->Contents) {
        T* found = content->Asset ? content->Asset->GetComponent<T>() : nullptr;
        if (found) return found;
      }
    }
    return nullptr;
  }

  DynamicPrefabLoader::PackList AvailableContent;
  /// Presets shared by all levels. Null until a level has been loaded.
  std::shared_ptr<const RequiredLevelDataProfile> Data;

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  static inline Handle<ContentAccessor> _instance;
  std::unique_ptr<DynamicPrefabLoader> _loader;
};

/// Base of content classes whose data is in their template. Prepares the data on creation.
class PrefabContent : public Component {
 public:
  virtual bool IsDataAvailable() const = 0;
  virtual void LoadInstance() = 0;
  virtual void ReloadSets() = 0;

 protected:
  void OnCreate() override;
};
