/*
 * Opens the popup that demands an update and decides what its single button does. With a page
 * address, the button opens that page; without one, it quits the game.
 */
#include "ui/popups/general/ForceUpdatePopup.h"

#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "presentation/popups/GeneralPopups.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/ProblemPopups.h"

ForceUpdatePopup* GeneralPopups::OpenForcedUpdateAvailablePopup() {
  KQPopupAccessor* layer = KQPopupAccessor::Instance();
  // Avoids a second popup if the active one already demands the update. Callers must therefore
  // expect null.
  if (layer && dynamic_cast<ForceUpdatePopup*>(layer->GetActivePopup())) return nullptr;
  // Without a page, the player can only quit: the message says where to get the new version.
  const bool hasPage = !std::string_view(KQConstants::AppURL).empty();
  return Open<ForceUpdatePopup>("NewUpdatePopup", &ForceUpdatePopup::Initialize, "MUST_UPDATE_APP_TITLE",
                                "MUST_UPDATE_APP_MESSAGE", hasPage ? "OKAY_BUTTON" : "QUIT_GAME_BUTTON",
                                [hasPage](ProblemOkPopup&) {
                                  // The action doesn't close the popup, so the demand is still
                                  // there when the player returns to the game.
                                  if (hasPage) return ProblemPopups::OpenPage(KQConstants::AppURL);
                                  Engine::Current().Quit();
                                });
}
