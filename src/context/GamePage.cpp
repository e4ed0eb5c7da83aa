/*
 * Tries two addresses in turn; the second is used only if the first fails to open.
 */
#include "context/GamePage.h"

#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/platform/DeviceInformation.h"

bool OpenGamePage() {
  DeviceInformation& device = Engine::Current().GetDevice();
  return device.OpenAddress(KQConstants::AppURL) || device.OpenAddress(GAME_PAGE);
}
