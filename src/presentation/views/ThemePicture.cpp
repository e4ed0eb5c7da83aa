/*
 * Looks up themed variants of pictures by resource name and falls back to the default where a
 * theme has none.
 */
#include "presentation/views/ThemePicture.h"

#include "engine/core/Engine.h"
#include "engine/core/EngineObject.h"
#include "engine/resources/Resources.h"
#include "engine/widgets/UiImage.h"

std::shared_ptr<Sprite> ThemePicture::Find(const std::shared_ptr<Sprite>& usual, const std::string& theme) {
  // An empty theme brings the default picture back.
  if (!usual || theme.empty()) return usual;
  const auto own = Engine::Current().GetResources().Find<Sprite>(usual->ResourceName + "-" + theme);
  return own ? own : usual;
}

void ThemePicture::ShowAll(const EngineObject& object, const std::string& theme) {
  for (ThemePicture* picture : object.GetComponentsInChildren<ThemePicture>(true)) {
    auto* image = picture->Object().GetComponent<UiImage>();
    // Remembered before the first replacement, so the next theme's name is built from "gates/road"
    // and not from "gates/road-peak".
    if (!picture->_usual) picture->_usual = image->Sprite;
    image->Sprite = Find(picture->_usual, theme);
  }
}
