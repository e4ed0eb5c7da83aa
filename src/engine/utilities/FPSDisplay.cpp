/*
 * Writes the version and a smoothed frame rate to a label each frame, coloured by how high the
 * rate is.
 */
#include "engine/utilities/FPSDisplay.h"

#include <spdlog/fmt/fmt.h>

#include "engine/core/Engine.h"
#include "engine/platform/DeviceInformation.h"
#include "engine/resources/ObjectLink.h"
#include "engine/widgets/Label.h"

void FPSDisplay::Describe(Fields& fields) {
  Component::Describe(fields);
  fields("TextArea", TextArea, FieldRule::Required);
}

void FPSDisplay::OnFirstFrame() {
  _versionNumber = GetEngine().GetDevice().GetVersion();
}

void FPSDisplay::OnFrame() {
  // Moves the average a tenth of the way to the latest frame: 20 ms followed by a frame of 120 ms
  // gives 30 ms.
  _deltaTime += (GetEngine().Time().UnscaledDelta - _deltaTime) * 0.1f;
  // An average of 0 has no frame rate to divide for.
  if (!TextArea || _deltaTime <= 0) return;
  const float framesPerSecond = 1 / _deltaTime;
  constexpr Color good{0, 1, 0}, okay{1, 0.92f, 0.016f}, bad{1, 0, 0};
  TextArea->Color = framesPerSecond >= 50 ? good : framesPerSecond >= 30 ? okay : bad;
  TextArea->Text =
      fmt::format("v{0}; {1:.0f} fps ({2:.1f} ms)", _versionNumber, framesPerSecond, _deltaTime * 1000);
}
