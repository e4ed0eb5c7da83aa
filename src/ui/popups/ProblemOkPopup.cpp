/*
 * Shows a localized problem with a single button whose effect the caller can replace.
 * `OpenProblemOkPopup` loads the popup and passes everything to `Initialize`, which also connects
 * the button.
 */
#include "ui/popups/ProblemOkPopup.h"

#include "engine/resources/ObjectLink.h"
#include "presentation/popups/KQPopupAccessor.h"

void ProblemOkPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("OkayButton", OkayButton, FieldRule::Required);
  fields("TitleText", TitleText, FieldRule::Required);
  fields("MessageText", MessageText, FieldRule::Required);
  fields("OkayButtonText", OkayButtonText, FieldRule::Required);
}

// The first three arguments are localization keys, not finished texts.
void ProblemOkPopup::Initialize(const std::string& titleKey, const std::string& messageKey,
                                const std::string& buttonTextKey, OkAction okAction) {
  TitleText->SetLocalizeKey(titleKey);
  MessageText->SetLocalizeKey(messageKey);
  OkayButtonText->SetLocalizeKey(buttonTextKey);
  _clicked = OkayButton->Clicked.Listen([this, okAction = std::move(okAction)] {
    if (okAction) {
      // A custom action takes the place of closing. It receives the popup and has to close it
      // itself if it should go away.
      okAction(*this);
    } else {
      Close();
    }
  });
}

ProblemOkPopup* KQPopupAccessor::OpenProblemOkPopup(const std::string& titleKey,
                                                    const std::string& messageKey,
                                                    const std::string& buttonTextKey,
                                                    ProblemOkPopup::OkAction okAction) {
  // If the popup can't be loaded, the result is null and `okAction` is never called.
  auto* popup = dynamic_cast<ProblemOkPopup*>(LoadPopup("ProblemOkPopup"));
  if (popup) popup->Initialize(titleKey, messageKey, buttonTextKey, std::move(okAction));
  return popup;
}
