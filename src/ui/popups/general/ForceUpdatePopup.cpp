#include "ui/popups/general/ForceUpdatePopup.h"

#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/platform/DeviceInformation.h"
#include "presentation/popups/KQPopupAccessor.h"

ForceUpdatePopup* KQPopupAccessor::OpenForcedUpdateAvailablePopup() {
  KQPopupAccessor* layer = Instance();
  if (layer && dynamic_cast<ForceUpdatePopup*>(layer->GetActivePopup())) return nullptr;
  return Open<ForceUpdatePopup>(
      "NewUpdatePopup", &ForceUpdatePopup::Initialize, "MUST_UPDATE_APP_TITLE", "MUST_UPDATE_APP_MESSAGE",
      "OKAY_BUTTON", [](ProblemOkPopup&) { Engine::Current().GetDevice().OpenAddress(KQConstants::AppURL); });
}
