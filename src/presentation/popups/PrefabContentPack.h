#pragma once

#include "presentation/scenes/BaseLoadedContent.h"

/// Templates of popups by key. Must be on a content object of a popup layer's pack.
class PrefabContentPack : public BaseLoadedContent {
 public:
  static constexpr const char* ClassName = "PrefabContentPack";

  /// `Path` is the key.
  struct PrefabContent : DynamicPrefabLoader::Content {
    /// Keeps the object and reuses it.
    bool AllowReuseOfAsset = false;
    void Describe(Fields& fields) override;
  };
  std::vector<std::shared_ptr<PrefabContent>> Prefabs;

  void Describe(Fields& fields) override { fields("Prefabs", Prefabs); }
  void Unload() override;
  void OnLoad(DynamicPrefabLoader::Content& content, const DynamicPrefabLoader::StateTest& active,
              const DynamicPrefabLoader::CleanAction& cleanAsset) override;
  EngineObject* GetAssetByKey(const std::string& key,
                              const DynamicPrefabLoader::CleanAction& cleanAsset) override;
  bool ContainsKey(const std::string& key) const override { return _prefabsByKey.Contains(key); }
  bool AllowsReuse(const std::string& key) const;

 private:
  OrderedMap<std::string, std::shared_ptr<PrefabContent>> _prefabsByKey;
};
