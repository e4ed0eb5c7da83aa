#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Geometry.h"
#include "engine/graphics/Sprite.h"
#include "engine/resources/ObjectLink.h"
#include "engine/resources/ObjectTemplate.h"
#include "framework/core/OrderedMap.h"

/// Map as a member of a component, set in its JSON template: `"Icons": {"coin": "icons/coin"}`. For missing
/// keys, `Get` returns a default value: an empty text or list, null, or white.
template <class T>
using SerializedDictionary = OrderedMap<std::string, T>;

using SerializedStringDictionary = SerializedDictionary<std::string>;
using SerializedSpriteDictionary = SerializedDictionary<std::shared_ptr<Sprite>>;
using SerializedPrefabDictionary = SerializedDictionary<std::shared_ptr<ObjectTemplate>>;
using SerializedPrefabListDictionary = SerializedDictionary<std::vector<std::shared_ptr<ObjectTemplate>>>;
/// Refers to existing objects of the same template.
using SerializedEngineObjectDictionary = SerializedDictionary<Handle<EngineObject>>;
using SerializedColorDictionary = SerializedDictionary<Color>;
