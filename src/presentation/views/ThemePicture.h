#pragma once

#include <memory>
#include <string>

#include "engine/core/Component.h"

class Sprite;

/// Replaces the picture of the image on its object in some worlds. The replacement is named after the default
/// picture and the world's theme: "gates/road-peak".
class ThemePicture : public Component {
 public:
  static constexpr const char* ClassName = "ThemePicture";

  /// Returns the theme's picture, or the default one.
  static std::shared_ptr<Sprite> Find(const std::shared_ptr<Sprite>& usual, const std::string& theme);
  /// Updates the pictures of all `ThemePicture`s on the object and below it.
  static void ShowAll(const EngineObject& object, const std::string& theme);

 private:
  std::shared_ptr<Sprite> _usual;
};
