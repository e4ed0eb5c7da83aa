#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/utilities/SerializedDictionary.h"

/// Pictures of boosters that differ from those of the rewards with the same names. Part of a content pack.
class BoosterContent : public Component {
 public:
  static constexpr const char* ClassName = "BoosterContent";
  SerializedSpriteDictionary OverrideBoosterArt;

  void Describe(Fields& fields) override { fields("OverrideBoosterArt", OverrideBoosterArt); }
  /// Icon of a booster in the player's stock, for the level and the map. Null if there is none.
  static std::shared_ptr<Sprite> GetIcon(const std::string& boosterId);
};
