#include "app/scenes/KQAndroidBackResponder.h"

#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/scenes/BaseSceneTransitionController.h"

bool KQAndroidBackResponder::RespondToBackButton() {
  if (ShouldDisableBackFunctionality()) return true;
  const KQPopupAccessor* popups = KQPopupAccessor::Instance();
  Popup* active = popups ? popups->GetActivePopup() : nullptr;
  if (!active) return true;
  active->GoBack();
  return false;
}

bool KQAndroidBackResponder::ShouldDisableBackFunctionality() {
  const KQPopupAccessor* popups = KQPopupAccessor::Instance();
  return BaseSceneTransitionController::IsUiBlocked() || BaseSceneTransitionController::IsTransitioning() ||
         (popups && popups->IsAnimating());
}
