#pragma once

#include "engine/utilities/HelperEngine.h"
#include "engine/utilities/SerializedDictionary.h"

/// Effects of the map by name. Part of a content pack.
class MapVFXContent : public Component {
 public:
  static constexpr const char* ClassName = "MapVFXContent";
  SerializedPrefabDictionary MapVFX;

  void Describe(Fields& fields) override { fields("MapVFX", MapVFX); }
  /// Returns null if there is none.
  EngineObject* InstantiateMapVfx(const std::string& key, EngineObject* parent) const {
    const auto prefab = MapVFX.Get(key);
    return prefab ? &HelperEngine::MakeFromPrefab(*prefab, parent, false) : nullptr;
  }
};
