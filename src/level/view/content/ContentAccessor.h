#pragma once

#include <memory>
#include <vector>

#include "engine/core/EngineObject.h"
#include "presentation/scenes/DynamicPrefabLoader.h"

class RequiredLevelDataProfile;

/// The game's one place to find what designers made: pictures of elements and presets, backgrounds,
/// skeletons, panels. It lives across scenes and holds the packs that the active scene wants.
class ContentAccessor : public Component {
 public:
  static constexpr const char* ClassName = "ContentAccessor";
  /// Null before there is one.
  static ContentAccessor* Instance() { return _instance.Get(); }
  void Describe(Fields& fields) override;

  /// The first loaded content of that class, in the order of the packs; null when none is loaded.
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
  /// The presets that all levels share, once a level was loaded.
  std::shared_ptr<const RequiredLevelDataProfile> Data;

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  static inline Handle<ContentAccessor> _instance;
  std::unique_ptr<DynamicPrefabLoader> _loader;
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
