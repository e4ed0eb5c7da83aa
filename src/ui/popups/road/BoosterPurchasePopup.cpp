/*
 * Sells a booster product for coins and reports back through the caller's callbacks. Populate
 * fills in the product and listens to the store, whose changes can update the product or close the
 * popup. A purchase ends in success, in another try or in failure, and CloseAndRun closes the
 * popup before it runs a callback. Steps that finish later hold the popup through a Handle,
 * because it may be gone by then.
 */
#include "ui/popups/road/BoosterPurchasePopup.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "liveops/store/IStoreUIController.h"
#include "liveops/store/StoreManager.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/StorePopups.h"
#include "ui/rewards/RewardIcon.h"

void BoosterPurchasePopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("DisplayName", DisplayName, FieldRule::Required);
  fields("Description", Description, FieldRule::Required);
  fields("AmountToPurchaseLabel", AmountToPurchaseLabel, FieldRule::Required);
  fields("CostInCoinsLabel", CostInCoinsLabel, FieldRule::Required);
  fields("BuyButton", BuyButton, FieldRule::Required);
  fields("ImageIcon", ImageIcon, FieldRule::Required);
  fields("BoosterPurchaseAnimator", BoosterPurchaseAnimator, FieldRule::Required);
  fields("FireworksAnimationTime", FireworksAnimationTime);
  fields("OnPurchaseFireworks", OnPurchaseFireworks);
}

void BoosterPurchasePopup::OnStart() {
  OnAnswer(BuyButton, [this] { AttemptBoosterPurchase(); });
}

void BoosterPurchasePopup::Populate(ProductPtr booster, std::string source, Action onSuccess,
                                    Action onFailOrClose) {
  _boosterPurchaseSource = std::move(source);
  _onPurchaseSuccess = std::move(onSuccess);
  _onPurchaseFailOrClose = std::move(onFailOrClose);
  _storeChanges = Services::Need<StoreManager>().StoreChanged.Listen([this] { StoreDataWasRefreshed(); });
  RefreshBoosterProduct(std::move(booster));
}

void BoosterPurchasePopup::RefreshBoosterProduct(ProductPtr product) {
  _boosterProduct = std::move(product);
  // A product can disappear when the store changes, in which case the lookup in
  // StoreDataWasRefreshed gives null. The check for rewards protects the call to front below.
  if (!_boosterProduct || _boosterProduct->Rewards.empty()) return Close();
  DisplayName->Text = _boosterProduct->GetTitle();
  Description->Text = _boosterProduct->OptionalDescription.GetText();
  ImageIcon->Sprite = GetRewardIcon(_boosterProduct->GetDisplayIdentifier());
  AmountToPurchaseLabel->Text = std::to_string(_boosterProduct->Rewards.front().Amount);
  CostInCoinsLabel->Text = _boosterProduct->GetCoinCostText();
}

void BoosterPurchasePopup::StoreDataWasRefreshed() {
  // After a purchase, keep showing what was bought.
  if (_boosterProduct && (CanAnswer() || !Object().IsActive())) {
    // Looks the product up again by its identifier, because the popup would otherwise keep showing
    // the texts and the price of the product it already holds.
    RefreshBoosterProduct(Services::Need<StoreManager>().GetProduct(_boosterProduct->Identifier));
  }
}

void BoosterPurchasePopup::AttemptBoosterPurchase() {
  IStoreUIController::Buy(_boosterProduct, _boosterPurchaseSource,
                          [self = Handle(this)](PurchaseOutcome outcome) {
                            // The purchase can outlast the popup. The Handle is empty then,
                            // whereas a captured this would dangle.
                            if (!self) return;
                            if (outcome == PurchaseOutcome::Bought) return self->OnPurchaseSuccess();
                            // The purchase was neither completed nor failed, so the popup stays
                            // open for another try and no callback runs.
                            if (outcome != PurchaseOutcome::Failed) return self->AskAgain();
                            self->CloseAndRun(self->_onPurchaseFailOrClose);
                          });
}

void BoosterPurchasePopup::OnPurchaseSuccess() {
  // Without fireworks there is nothing to wait for, so the popup closes at once.
  if (!OnPurchaseFireworks) return CloseAndRun(_onPurchaseSuccess);
  BoosterPurchaseAnimator->Play(PulseState);
  OnPurchaseFireworks->SetActive(true);
  // Uses the popup layer's delay, because the popup's own delay is cancelled when another popup covers it.
  KQPopupAccessor::Instance()->Delay(
      [self = Handle(this)] {
        // This delay doesn't end with the popup, so the popup has to be checked again before it is
        // used.
        if (self) self->CloseAndRun(self->_onPurchaseSuccess);
      },
      FireworksAnimationTime);
}

void BoosterPurchasePopup::Back() {
  // Leaving without buying counts as a failure for the caller.
  CloseAndRun(_onPurchaseFailOrClose);
}

void BoosterPurchasePopup::CloseAndRun(const Action& action) {
  // The parameter refers to a member of this popup, and closing may destroy the popup together
  // with that member. The copy keeps the action alive until it has run.
  const Action next = action;
  Close();
  SafeInvoke(next);
}

Popup* StorePopups::OpenBoosterPurchasePopup(const std::string& boosterId, const std::string& source,
                                             Action onSuccess, Action onFailOrClose) {
  const auto product = Services::Need<StoreManager>().GetProduct(boosterId);
  // Neither callback runs in this case, so the null result is all that tells the caller.
  if (!product) return nullptr;
  return Open<BoosterPurchasePopup>("BoosterPurchasePopup", &BoosterPurchasePopup::Populate, product, source,
                                    std::move(onSuccess), std::move(onFailOrClose));
}
