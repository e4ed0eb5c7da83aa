/*
 * Compares the window's aspect, width divided by height, with the picture's size and adapts scale
 * and side scenery on creation and in each frame.
 */
#include "presentation/views/SideScenery.h"

#include "engine/core/EngineObject.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/utilities/DeviceSize.h"
#include "engine/utilities/HelperEngine.h"

void SideScenery::Describe(Fields& fields) {
  fields("Width", Width);
  fields("Height", Height);
  fields("Sides", Sides, FieldRule::Required);
}

void SideScenery::FollowWindow() {
  constexpr float screenHeight = 960, slimScreenWidth = 540;
  const float aspect = DeviceSize::GetAspectValue();
  // At aspect 0.5 the screen is 540 / 0.5 = 1080 high, so a Height of 960 gives scale 1.125.
  if (Height > 0) GetTransform().SetLocalScale(std::max(1.0f, slimScreenWidth / aspect / Height));
  const bool isSeen = aspect * screenHeight > Width;
  // Made at most once while it exists; later changes only show or hide it.
  if (isSeen && !_made && Sides) _made = &HelperEngine::MakeFromPrefab(*Sides, &Object(), false);
  if (_made) _made->SetActive(isSeen);
}
