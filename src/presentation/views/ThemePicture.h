#pragma once

#include "engine/core/EngineObject.h"
#include "engine/utilities/SerializedDictionary.h"
#include "engine/widgets/UiImage.h"

/// Beside an image that looks different in some worlds: what it shows there, by the world's theme.
class ThemePicture : public Component {
 public:
  static constexpr const char* ClassName = "ThemePicture";
  SerializedSpriteDictionary Sprites;

  void Describe(Fields& fields) override { fields("Sprites", Sprites); }
  /// All that are in the object.
  static void ShowAll(const EngineObject& object, const std::string& theme) {
    for (ThemePicture* picture : object.GetComponentsInChildren<ThemePicture>(true)) picture->Show(theme);
  }

 private:
  void Show(const std::string& theme) {
    auto* image = Object().GetComponent<UiImage>();
    if (!_usual) _usual = image->Sprite;
    const auto own = Sprites.Get(theme);
    image->Sprite = own ? own : _usual;
  }
  std::shared_ptr<Sprite> _usual;
};
