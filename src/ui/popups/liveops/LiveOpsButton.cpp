/*
 * Keeps a button's text up to date, for purchases on each frame from the purchase action, so a
 * changed price appears without a new SetPurchase call.
 */
#include "ui/popups/liveops/LiveOpsButton.h"

#include "engine/resources/ObjectLink.h"
#include "liveops/events/StoreLiveOps.h"

void LiveOpsButton::Describe(Fields& fields) {
  fields("Btn", Btn, FieldRule::Required);
  fields("Lbl", Lbl);
}

void LiveOpsButton::SetText(const std::string& text) {
  if (Lbl) Lbl->Text = text;
}

void LiveOpsPurchaseButton::Describe(Fields& fields) {
  LiveOpsButton::Describe(fields);
  fields("Coin", Coin, FieldRule::Required);
  fields("CoinPrice", CoinPrice, FieldRule::Required);
}

void LiveOpsPurchaseButton::SetPurchase(std::shared_ptr<PurchaseLiveOpsPromptAction> purchase) {
  _purchase = std::move(purchase);
  OnFrame();
}

// Both labels get the same text, but only one is in use: coin prices show Coin and hide Lbl, other
// prices the reverse.
void LiveOpsPurchaseButton::OnFrame() {
  if (!_purchase) return;
  const bool costsCoins = _purchase->GetCostType() == CostType::InGameCoins;
  Coin->SetActive(costsCoins);
  if (Lbl) Lbl->Object().SetActive(!costsCoins);
  CoinPrice->Text = _purchase->GetButtonText();
  SetText(CoinPrice->Text);
}
