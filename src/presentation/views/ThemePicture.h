#pragma once

#include <memory>
#include <string>

#include "engine/core/Component.h"

class Sprite;

/// Beside an image that looks different in some worlds. What it shows there is named after the usual picture
/// and the world's theme: "gates/road-peak".
class ThemePicture : public Component {
 public:
  static constexpr const char* ClassName = "ThemePicture";

  /// The theme's own picture, or the usual one when it has none.
  static std::shared_ptr<Sprite> Find(const std::shared_ptr<Sprite>& usual, const std::string& theme);
  /// All that are in the object.
  static void ShowAll(const EngineObject& object, const std::string& theme);

 private:
  std::shared_ptr<Sprite> _usual;
};
