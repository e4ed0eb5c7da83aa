/*
 * Confirms a purchase with its rewards and plays the coin effect on the balance views once the
 * popup goes away. ShowPaymentSuccessPopup plays a sound and opens the popup through Populate,
 * which picks the text and lists the rewards. DidClose and WillDestroy both lead to ShowNewCoins,
 * so the effect also plays if the popup is destroyed without closing.
 */
#include "ui/store/PaymentSuccessPopup.h"

#include "engine/resources/ObjectLink.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/values/NormalNumberFormatter.h"
#include "meta/rewards/RewardIds.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/StorePopups.h"
#include "ui/player/BalanceView.h"

void PaymentSuccessPopup::Describe(Fields& fields) {
  SimpleInfoPopup::Describe(fields);
  fields("Description", Description, FieldRule::Required);
  fields("DelayBeforeCoinIncreaseEffect", DelayBeforeCoinIncreaseEffect);
}

void PaymentSuccessPopup::Populate(const std::vector<RewardGrant>& rewards) {
  LocalizationManager& texts = *LocalizationManager::Instance;
  // The size is tested first because front() needs a non-empty vector. No rewards, or coins along
  // with something else, get the general text.
  const bool isCoinsOnly = rewards.size() == 1 && rewards.front().Id == RewardIds::Coin;
  Description->Text = isCoinsOnly
                          ? texts.Localize("PAYMENT_SUCCESS_DESCRIPTION_{0}COINS",
                                           {SpaceNumberFormatter::DisplayInt(rewards.front().Amount, "n0")})
                          : texts.Localize("PAYMENT_SUCCESS_DESCRIPTION_ITEMS");
  ShowRewards(rewards);
}

void PaymentSuccessPopup::DidClose() {
  SimpleInfoPopup::DidClose();
  ShowNewCoins();
}

void PaymentSuccessPopup::WillDestroy() {
  SimpleInfoPopup::WillDestroy();
  ShowNewCoins();
}

void PaymentSuccessPopup::ShowNewCoins() {
  // Sets the flag and returns its old value: the first call gets false and plays the effect, the
  // second gets true and stops.
  if (std::exchange(_hasShownCoins, true)) return;
  BalanceViewUpdater::PlayCoinIncreaseVFXForAllBalanceViews(DelayBeforeCoinIncreaseEffect);
}

Popup* StorePopups::ShowPaymentSuccessPopup(const std::vector<RewardGrant>& rewards) {
  BaseAudioManager::PlayAudio(AudioConstants::SFX_STORE_SUCCESS);
  return Open<PaymentSuccessPopup>("PaymentSuccessPopup", &PaymentSuccessPopup::Populate, rewards);
}
