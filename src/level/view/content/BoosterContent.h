#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/utilities/SerializedDictionary.h"

/// Optional booster pictures. They replace those of the rewards with the same ids.
class BoosterContent : public Component {
 public:
  static constexpr const char* ClassName = "BoosterContent";
  SerializedSpriteDictionary OverrideBoosterArt;

  void Describe(Fields& fields) override { fields("OverrideBoosterArt", OverrideBoosterArt); }
  /// Icon of a booster. Null if there is none.
  static std::shared_ptr<Sprite> GetIcon(const std::string& boosterId);
};
