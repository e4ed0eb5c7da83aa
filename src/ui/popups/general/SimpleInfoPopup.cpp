/*
 * Shows information with a single button that closes it. Title, body and rewards are optional
 * parts, and each opening function fills only what it needs: the texts for a failed payment, the
 * rewards after a video, or nothing for a simple popup.
 */
#include "ui/popups/general/SimpleInfoPopup.h"

#include "engine/resources/ObjectLink.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/StorePopups.h"
#include "presentation/views/LocalizedRichUiText.h"
#include "ui/rewards/RewardableItemGroupView.h"

void SimpleInfoPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("OkayButton", OkayButton, FieldRule::Required);
  fields("OptionalTitleLbl", OptionalTitleLbl);
  fields("OptionalBodyLbl", OptionalBodyLbl);
  fields("OptionalRewards", OptionalRewards);
}

void SimpleInfoPopup::SetTexts(const std::string& titleKey, const std::string& bodyKey) {
  LocalizedRichUiText::Show(OptionalTitleLbl, titleKey);
  LocalizedRichUiText::Show(OptionalBodyLbl, bodyKey);
}

void SimpleInfoPopup::ShowRewards(const std::vector<RewardGrant>& rewards) {
  // A template without a reward group is allowed and simply shows no rewards.
  if (OptionalRewards) OptionalRewards->Populate(rewards, true, false);
}

void SimpleInfoPopup::OnStart() {
  OnAnswer(OkayButton, [this] { Close(); });
}

SimpleInfoPopup* PopupOpenings::OpenSimplePopup(const std::string& key) {
  // No function to fill the popup is passed, so texts and rewards stay as the template has them.
  return Open<SimpleInfoPopup>(key);
}

SimpleInfoPopup* StorePopups::ShowPaymentFailedPopup(const std::string& titleKey,
                                                     const std::string& messageKey) {
  // The sound starts before the popup is opened and doesn't depend on whether opening succeeds.
  BaseAudioManager::PlayAudio("sfx_store_failure");
  return Open<SimpleInfoPopup>("PaymentFailedPopup", &SimpleInfoPopup::SetTexts, titleKey, messageKey);
}

Popup* StorePopups::MakeVideoSuccessPopup(const std::vector<RewardGrant>& rewards) {
  // Uses Make and not Open, so the popup is only built and filled here. The caller has to show it.
  return Make<SimpleInfoPopup>("VideoSuccessPopup", &SimpleInfoPopup::ShowRewards, rewards);
}
