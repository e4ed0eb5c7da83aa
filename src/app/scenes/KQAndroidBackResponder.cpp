/*
 * Offers a press of the back key to a fixed series of candidates and stops at the first that takes
 * it: film, popup, narrative, drawer, then the level's pause button. One press therefore affects
 * one of them at most.
 */
#include "app/scenes/KQAndroidBackResponder.h"

#include "engine/core/Engine.h"
#include "guidance/story/DeliveryNarrativeViewManager.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "level/view/hud/GeneralHudOverlayExtensionView.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "ui/drawer/DrawerView.h"
#include "ui/video/VideoController.h"

bool KQAndroidBackResponder::RespondToBackButton() {
  Engine& engine = Engine::Current();
  // Comes before the check for blocking, so a film can be skipped even during a transition.
  if (auto* film = engine.FindComponent<VideoController>()) {
    film->Skip();
    return true;
  }
  if (ShouldDisableBackFunctionality()) return false;
  const KQPopupAccessor* popups = KQPopupAccessor::Instance();
  if (Popup* popup = popups ? popups->GetActivePopup() : nullptr) {
    popup->GoBack();
    return true;
  }
  if (DeliveryNarrativeViewManager::IsActive()) {
    ClickyButton& next = *DeliveryNarrativeViewManager::Instance()->NextButton;
    // A button that isn't running still uses up the press, which keeps it from reaching the drawer
    // or the pause button.
    if (next.IsRunning()) next.Invoke();
    return true;
  }
  auto* drawer = engine.FindComponent<DrawerView>();
  if (drawer && drawer->IsOpen()) {
    drawer->Close();
    return true;
  }
  const auto* hud = engine.FindComponent<GeneralHudOverlayExtensionView>();
  if (!hud || !hud->Pause->IsInteractable) return false;
  hud->Pause->Invoke();
  return true;
}

bool KQAndroidBackResponder::ShouldDisableBackFunctionality() {
  const KQPopupAccessor* popups = KQPopupAccessor::Instance();
  return BaseSceneTransitionController::IsUiBlocked() || BaseSceneTransitionController::IsTransitioning() ||
         TutorialViewManager::IsActive() || (popups && popups->IsAnimating());
}
