#include "presentation/views/SideScenery.h"

#include "engine/core/EngineObject.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/utilities/DeviceSize.h"
#include "engine/utilities/HelperEngine.h"

void SideScenery::Describe(Fields& fields) {
  fields("Width", Width);
  fields("Sides", Sides, FieldRule::Required);
}

void SideScenery::FollowWindow() {
  constexpr float screenHeight = 960;
  const bool isSeen = DeviceSize::GetAspectValue() * screenHeight > Width;
  if (isSeen && !_made && Sides) _made = &HelperEngine::MakeFromPrefab(*Sides, &Object(), false);
  if (_made) _made->SetActive(isSeen);
}
