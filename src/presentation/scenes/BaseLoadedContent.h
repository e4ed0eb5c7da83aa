#pragma once

#include "engine/core/Component.h"
#include "presentation/scenes/DynamicPrefabLoader.h"

/// Sits on an object that a `DynamicPrefabLoader` makes, takes part in the loading and serves objects by key.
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
