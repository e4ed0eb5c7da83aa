/*
 * Shows what skipping a mission costs and runs the caller's action when the player accepts.
 * Populate formats the price and stores the action, and the buy button leads to PurchasedSkip.
 * This class checks no balance and takes no coins.
 */
#include "ui/popups/general/MissionSkipPopup.h"

#include "context/KQConstants.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "framework/values/NormalNumberFormatter.h"
#include "presentation/popups/MissionPopups.h"

void MissionSkipPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("DisplayName", DisplayName);
  fields("Description", Description);
  fields("CostInCoinsLabel", CostInCoinsLabel, FieldRule::Required);
  fields("BuyButton", BuyButton, FieldRule::Required);
}

void MissionSkipPopup::Populate(float price, Action onPurchaseSuccessCompletion) {
  // The price is only turned into text and not kept, so the action must know the amount itself.
  CostInCoinsLabel->Text = KQConstants::CoinCostPrefix + SpaceNumberFormatter::DisplayFloat(price, "n0");
  _onPurchaseSuccessCompletion = std::move(onPurchaseSuccessCompletion);
}

void MissionSkipPopup::OnStart() {
  OnAnswer(BuyButton, [this] { PurchasedSkip(); });
}

void MissionSkipPopup::PurchasedSkip() {
  // The popup closes before the action runs. The action is also taken out of its member first, so
  // a second call can't run it again.
  Close();
  SafeInvoke(std::exchange(_onPurchaseSuccessCompletion, nullptr));
}

MissionSkipPopup* MissionPopups::OpenMissionSkipPopup(float price, std::function<void()> onPurchaseSuccess) {
  return Open<MissionSkipPopup>("MissionSkipPopup", &MissionSkipPopup::Populate, price,
                                std::move(onPurchaseSuccess));
}
