/*
 * Highlights a booster for a tutorial step and, if selection is allowed, points at it and selects
 * it when the player taps. Start uses the booster's id to choose between the popup before a level
 * and the running level. Either path normally looks up the booster, quits the tutorial if it isn't
 * available, highlights it and then shows the pointer, whose callback selects the booster before
 * calling done.
 */
#include "ui/tutorials/BoosterInteractionTutorialExtension.h"

#include "framework/core/SafeInvoke.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "level/view/hud/MidGameBoosterView.h"
#include "meta/player/BoosterOptions.h"
#include "ui/popups/road/BoosterWheelPopupComponentView.h"
#include "ui/popups/road/EnterLevelPopup.h"

void BoosterInteractionTutorialExtension::Describe(Fields& fields) {
  PointerInteractiveTutorialExtension::Describe(fields);
  fields("InGameBoostersActive", InGameBoostersActive);
  fields("DoesAllowSelection", DoesAllowSelection);
  fields("OverrideToShowcaseAllInGameBoosters", OverrideToShowcaseAllInGameBoosters);
  fields("BoosterShowCasePadding", BoosterShowCasePadding);
}

void BoosterInteractionTutorialExtension::Start(TutorialTriggerExecutionData& request, Action done) {
  const auto isAmong = [this](const std::vector<std::string>& boosters) {
    return std::ranges::find(boosters, InGameBoostersActive) != boosters.end();
  };
  // Pre-game boosters come first, even if OverrideToShowcaseAllInGameBoosters is set. An id in
  // neither list finishes the step at once, unless that override is set.
  if (isAmong(BoosterOptions::PreGame())) return HandlePreGameBooster(request, std::move(done));
  _isMidGameBooster = OverrideToShowcaseAllInGameBoosters || isAmong(BoosterOptions::MidGame());
  if (_isMidGameBooster) return HandleMidGameBooster(std::move(done));
  SafeInvoke(done);
}

void BoosterInteractionTutorialExtension::HandlePreGameBooster(TutorialTriggerExecutionData& request,
                                                               Action done) {
  const auto* popup = dynamic_cast<EnterLevelPopup*>(request.OptionalSwizzledPopup.Get());
  // Without the popup the step counts as done, whereas a missing button or overlay below ends the
  // whole tutorial.
  if (!popup) return SafeInvoke(done);
  const Handle wheel = popup->BoosterWheel;
  const Handle button = wheel ? wheel->GetBoosterButton(InGameBoostersActive) : nullptr;
  TutorialOverlayController* overlay = ViewManager->GetOverlayController();
  if (!button || !overlay) return TutorialViewManager::ForceQuitTutorial();
  if (overlay->CutoutPlane) overlay->CutoutPlane->PrepareVignetteCutout(*button->GetRect());
  if (!DoesAllowSelection) return SafeInvoke(done);
  ShowPointer(*button->GetRect(), [wheel, button, id = InGameBoostersActive, done] {
    if (wheel && button) {
      // Selection is allowed before the click that needs it. The button is enabled for this one
      // Invoke and then disabled again.
      button->Btn->IsInteractable = true;
      wheel->AllowBoosterSelectionForPreGameTutorial(id);
      button->Btn->Invoke();
      button->Btn->IsInteractable = false;
    }
    SafeInvoke(done);
  });
}

void BoosterInteractionTutorialExtension::HandleMidGameBooster(Action done) {
  ITutorialLevelInteraction* level = ViewManager->GetLevelInteractions();
  if (!level) return TutorialViewManager::ForceQuitTutorial();
  if (OverrideToShowcaseAllInGameBoosters) {
    // Highlights everything and finishes at once: no single booster is looked up or selected,
    // whatever DoesAllowSelection says.
    level->DisplayShowcaseOnAllBoosters();
    return SafeInvoke(done);
  }
  const Handle booster = level->GetBoosterView(InGameBoostersActive);
  if (!booster || booster->IsLocked()) return TutorialViewManager::ForceQuitTutorial();
  level->DisplayShowcaseOnBooster(InGameBoostersActive, BoosterShowCasePadding);
  if (!DoesAllowSelection) return SafeInvoke(done);
  level->SetUpForMidGameBoosterTutorial();
  booster->ActivateTutorialInventory();
  ShowPointer(*booster->GetRect(), [booster, done] {
    // The booster may have disappeared while the pointer waited. The step is completed anyway.
    if (booster) {
      booster->SetPlayerRequiredTutorialIsActive(true);
      booster->Select();
    }
    SafeInvoke(done);
  });
}
