#pragma once

#include "engine/core/Component.h"
#include "presentation/scenes/DynamicPrefabLoader.h"

/// Component on an object created by a `DynamicPrefabLoader`. Participates in the loading and provides
/// objects by key.
class BaseLoadedContent : public Component {
 public:
  bool IsLoaded = false;

  virtual bool DidAlreadyLoad() const { return IsLoaded; }
  virtual void Unload() {}
  virtual void OnLoad(DynamicPrefabLoader::Content& content, const DynamicPrefabLoader::StateTest& active,
                      const DynamicPrefabLoader::CleanAction& cleanAsset) {
    IsLoaded = true;
  }
  virtual EngineObject* GetAssetByKey(const std::string& key,
                                      const DynamicPrefabLoader::CleanAction& cleanAsset) {
    return nullptr;
  }
  virtual bool ContainsKey(const std::string& key) const { return false; }
};
