#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/utilities/SerializedDictionary.h"

/// Pictures of boosters that look different from the rewards of the same names. Part of a content pack.
class BoosterContent : public Component {
 public:
  static constexpr const char* ClassName = "BoosterContent";
  SerializedSpriteDictionary OverrideBoosterArt;

  void Describe(Fields& fields) override { fields("OverrideBoosterArt", OverrideBoosterArt); }
  /// What a booster looks like that the player has, in a level as on the map. Null when there is no picture.
  static std::shared_ptr<Sprite> GetIcon(const std::string& boosterId);
};
