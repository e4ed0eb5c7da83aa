/*
 * Supplies the texts and the closing step that tutorial popups share. Explain stores the
 * completion action, and Close, reached through the button, runs it.
 */
#include "ui/popups/general/TutorialExplanationPopup.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "presentation/views/LocalizedRichUiText.h"

void TutorialExplanationPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("OkayButton", OkayButton, FieldRule::Required);
  fields("TitleLbl", TitleLbl, FieldRule::Required);
  fields("DescriptionLbl", DescriptionLbl, FieldRule::Required);
}

void TutorialExplanationPopup::Explain(const std::string& tutorialId, Action completion) {
  _completion = std::move(completion);
  const std::string key = "tutorial_static-3-panel_" + tutorialId;
  LocalizedRichUiText::Show(TitleLbl, key + "_title");
  LocalizedRichUiText::Show(DescriptionLbl, key + "_description");
}

void TutorialExplanationPopup::OnStart() {
  OnAnswer(OkayButton, [this] { Close(); });
}

void TutorialExplanationPopup::Close() {
  // Emptying the member before the call means that a second Close, even one made by the action
  // itself, can't run it twice.
  SafeInvoke(std::exchange(_completion, nullptr));
  Popup::Close();
}
