#include "engine/utilities/DeviceSize.h"

#include <algorithm>
#include <iterator>

#include "engine/core/Engine.h"
#include "engine/graphics/Camera.h"

float DeviceSize::GetAspectValue() {
  if (const Camera* camera = Camera::Main()) return camera->Aspect();
  const Vec2 screen = Engine::Current().ScreenSize();
  return screen.X / screen.Y;
}

DeviceSize::AspectRatio DeviceSize::GetAspectRatio() {
  // Narrower screens count as 9:16, because the camera shows the same width on them.
  return std::max(Classify(GetAspectValue()), Ratio169);
}

DeviceSize::AspectRatio DeviceSize::Classify(float aspect) {
  constexpr float aspects[] = {0.46f, 0.5f, 0.57f, 0.67f, 0.75f};
  constexpr int last = std::size(aspects) - 1;
  int i = 0;
  // Finds the nearest ratio. A value exactly between two counts as the wider one.
  while (i < last && aspect > aspects[i] &&
         !(aspect < aspects[i + 1] && aspect - aspects[i] < aspects[i + 1] - aspect)) {
    ++i;
  }
  return static_cast<AspectRatio>(i);
}

const char* DeviceSize::NameOf(AspectRatio ratio) {
  constexpr const char* names[] = {"None", "Ratio1959", "Ratio189", "Ratio169", "Ratio32", "Ratio43"};
  return names[ratio + 1];
}
