#include "ui/popups/general/ForceUpdatePopup.h"

#include "context/KQConstants.h"
#include "presentation/popups/GeneralPopups.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/ProblemPopups.h"

ForceUpdatePopup* GeneralPopups::OpenForcedUpdateAvailablePopup() {
  KQPopupAccessor* layer = KQPopupAccessor::Instance();
  if (layer && dynamic_cast<ForceUpdatePopup*>(layer->GetActivePopup())) return nullptr;
  return Open<ForceUpdatePopup>("NewUpdatePopup", &ForceUpdatePopup::Initialize, "MUST_UPDATE_APP_TITLE",
                                "MUST_UPDATE_APP_MESSAGE", "OKAY_BUTTON",
                                [](ProblemOkPopup&) { ProblemPopups::OpenPage(KQConstants::AppURL); });
}
