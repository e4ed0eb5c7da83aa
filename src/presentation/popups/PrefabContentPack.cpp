/*
 * Turns popup keys into objects. `OnLoad` indexes the entries by key and passes them to the
 * content loader; `GetAssetByKey` then looks an entry up and returns its held object or creates
 * one from its template. `AllowsReuse` reads the same map, so neither of them finds a key before
 * `OnLoad` has run.
 */
#include "presentation/popups/PrefabContentPack.h"

#include "engine/utilities/HelperEngine.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"

namespace {
const Logger logger("PrefabContentPack");
}

void PrefabContentPack::PrefabContent::Describe(Fields& fields) {
  Content::Describe(fields);
  fields("AllowReuseOfAsset", AllowReuseOfAsset);
}

void PrefabContentPack::Unload() {
  BaseLoadedContent::Unload();
  for (const auto& item : Prefabs) item->Unload();
}

void PrefabContentPack::OnLoad(DynamicPrefabLoader::Content& content,
                               const DynamicPrefabLoader::StateTest& active,
                               const DynamicPrefabLoader::CleanAction& cleanAsset) {
  // Without this, loading again would report the first key as held twice.
  _prefabsByKey.Clear();
  for (const auto& item : Prefabs) {
    if (!item->Parent) {
      const bool isOutside = content.WillAttachLoadedContentToParent && content.Parent;
      item->Parent = isOutside ? content.Parent.Get() : &Object();
    }
    if (item->Prefab) item->WillHoldOntoPrefabs = true;
    if (!_prefabsByKey.Add(item->Path, item)) {
      return logger.Error("{} holds '{}' twice", Object().Path(), item->Path);
    }
  }
  DynamicPrefabLoader::DynamicContentLoader::LoadNext({Prefabs.begin(), Prefabs.end()}, "", cleanAsset,
                                                      active, false);
  IsLoaded = true;
}

EngineObject* PrefabContentPack::GetAssetByKey(const std::string& key,
                                               const DynamicPrefabLoader::CleanAction& cleanAsset) {
  const std::shared_ptr<PrefabContent> item = _prefabsByKey.Get(key);
  if (!item) return nullptr;
  EngineObject* asset = item->Asset.Get();
  if (!asset && item->Prefab) {
    EngineObject* parent = item->Parent ? item->Parent.Get() : &Object();
    asset = &HelperEngine::MakeFromPrefab(*item->Prefab, parent, true);
    // Without reuse, `Asset` stays empty and the next request for the key creates another object.
    // With reuse, the next request gets this one back.
    if (item->AllowReuseOfAsset) item->Asset = asset;
  }
  // Runs for new and reused objects alike, so a reused one is prepared again before it is
  // returned.
  if (asset) SafeInvoke(cleanAsset, *asset);
  return asset;
}

bool PrefabContentPack::AllowsReuse(const std::string& key) const {
  const auto item = _prefabsByKey.Get(key);
  return item && item->AllowReuseOfAsset;
}
