#include "ui/popups/general/SimpleInfoPopup.h"

#include "engine/resources/ObjectLink.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/StorePopups.h"
#include "presentation/views/LocalizedRichUiText.h"

void SimpleInfoPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("OkayButton", OkayButton, FieldRule::Required);
  fields("OptionalTitleLbl", OptionalTitleLbl);
  fields("OptionalBodyLbl", OptionalBodyLbl);
}

void SimpleInfoPopup::SetTexts(const std::string& titleKey, const std::string& bodyKey) {
  LocalizedRichUiText::Show(OptionalTitleLbl, titleKey);
  LocalizedRichUiText::Show(OptionalBodyLbl, bodyKey);
}

void SimpleInfoPopup::OnStart() {
  OnAnswer(OkayButton, [this] { Close(); });
}

SimpleInfoPopup* PopupOpenings::OpenSimplePopup(const std::string& key) {
  return Open<SimpleInfoPopup>(key);
}

SimpleInfoPopup* StorePopups::ShowPaymentFailedPopup(const std::string& titleKey,
                                                     const std::string& messageKey) {
  BaseAudioManager::PlayAudio("sfx_store_failure");
  return Open<SimpleInfoPopup>("PaymentFailedPopup", &SimpleInfoPopup::SetTexts, titleKey, messageKey);
}
