/*
 * Announces the shop and offers two ways out: the button runs the action given to Initialize,
 * while Back opts out of the shop tutorials.
 */
#include "ui/popups/gates/ShopWhatsNewPopup.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "guidance/tutorials/TutorialConceptOptions.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "presentation/popups/MapPopups.h"

void ShopWhatsNewPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("LetsGoButton", LetsGoButton, FieldRule::Required);
}

void ShopWhatsNewPopup::Initialize(Action panAndSelectShopAction) {
  _changeWorldSelectNodeAction = std::move(panAndSelectShopAction);
}

void ShopWhatsNewPopup::OnStart() {
  OnAnswer(LetsGoButton, [this] {
    // Started before the popup closes. The tutorials stay unmarked on this path.
    SafeInvoke(_changeWorldSelectNodeAction);
    Close();
  });
}

void ShopWhatsNewPopup::Back() {
  // Marks every opt-out tutorial as complete, so that a player who declines counts as having seen
  // them.
  for (const std::string& idea : TutorialConceptOptions::GetAllOptOutShopTutorials()) {
    TutorialViewManager::MarkSeeOnlyOnceTutorialAsComplete(idea);
  }
  Close();
}

Popup* MapPopups::ShowShopIntroPopup(Action panAndSelectShopAction) {
  return Open<ShopWhatsNewPopup>("Meta2_WhatsNEWPopup", &ShopWhatsNewPopup::Initialize,
                                 std::move(panAndSelectShopAction));
}
