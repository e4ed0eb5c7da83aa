/*
 * Presents an event's product with its rewards, image, discount badge and price. Populate needs a
 * promo prompt and a product with rewards, and then subscribes to store changes so that the
 * displayed rewards follow the product. The purchase button refreshes its price by itself. Taps on
 * it arrive in DoAction, which checks again that the event is still valid before the base class
 * runs the action.
 */
#include "ui/popups/liveops/LiveOpsPromoPopup.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "liveops/events/KQLiveOpsManager.h"
#include "liveops/events/StoreLiveOps.h"
#include "liveops/store/StoreManager.h"
#include "presentation/controls/LocalImage.h"
#include "presentation/skeletons/SimpleSpineView.h"
#include "ui/popups/liveops/PromoCharacter.h"

void LiveOpsPromoPopup::Describe(Fields& fields) {
  LiveOpsPopup::Describe(fields);
  fields("BuyButton", BuyButton, FieldRule::Required);
  fields("Image", Image, FieldRule::Required);
  fields("DiscountLabel", DiscountLabel);
  fields("Character", Character);
  fields("ItemDescriptions", ItemDescriptions);
  fields("TopLimitedTimeOfferContainer", TopLimitedTimeOfferContainer);
  fields("TopLimitedTimeOfferLabel", TopLimitedTimeOfferLabel);
  fields("RewardsLayouts", RewardsLayouts, FieldRule::Required);
}

bool LiveOpsPromoPopup::Populate(const LiveOpsEventTracker& tracker,
                                 const std::shared_ptr<LiveOpsPrompt>& prompt) {
  const auto promo = std::dynamic_pointer_cast<PromoLiveOpsPrompt>(prompt);
  if (!promo || !LiveOpsPopup::Populate(tracker, prompt)) return false;
  const auto sold = tracker.Profile->GetExtension<ProductLiveOpsExtension>(tracker.Id);
  const auto product = sold ? sold->GetProduct() : nullptr;
  if (!product || product->Rewards.empty()) return false;
  // Any other kind of action leaves the button without a purchase, and its OnFrame then changes
  // nothing.
  if (const auto purchase = std::dynamic_pointer_cast<PurchaseLiveOpsPromptAction>(promo->BuyButton.Action)) {
    BuyButton->SetPurchase(purchase);
  }
  OnTap(BuyButton->Btn, [this, action = promo->BuyButton.Action] { DoAction(action); });
  Image->Set(KQLiveOpsManager::PathForImageName(promo->ImageForMessage),
             !promo->ImageForMessage.IsDownloadedImage);
  ShowRewards(product->Rewards);
  // The button always shows the current price, so the rewards must match it. Ended events close the popup.
  _storeChanges = Services::Need<StoreManager>().StoreChanged.Listen([this, sold, shown = product]() mutable {
    // The lambda keeps the product last seen in its own variable, so store changes that don't
    // affect this product are ignored. If the product is missing or has no rewards, the previous
    // rewards stay visible.
    const auto current = sold->GetProduct();
    if (current == shown || Services::Need<LiveOpsManager>().IsEventInvalidated(Id())) return;
    shown = current;
    if (current && !current->Rewards.empty()) ShowRewards(current->Rewards);
  });
  if (TopLimitedTimeOfferContainer) TopLimitedTimeOfferContainer->SetActive(!TextBeforeTimer.empty());
  if (TopLimitedTimeOfferLabel) TopLimitedTimeOfferLabel->Text = TextBeforeTimer;
  if (DiscountLabel) {
    DiscountLabel->Text = promo->SaleBadgeText.GetText();
    DiscountLabel->Object().Parent()->SetActive(!DiscountLabel->Text.empty());
  }
  if (Character) ShowCharacter(promo->Character);
  // The base class hides this button if the prompt has no XButton, so this must come after its
  // Populate.
  if (CloseButton) CloseButton->Object().SetActive(true);
  return true;
}

// The rewards must not be empty, or the index below would wrap around; both callers check this.
void LiveOpsPromoPopup::ShowRewards(const std::vector<RewardGrant>& rewards) {
  if (!RewardsLayouts.empty()) {
    // With three layouts, two rewards use index 1, and five rewards use index 2, the last.
    const auto& layout = RewardsLayouts[std::min(rewards.size(), RewardsLayouts.size()) - 1];
    layout->Object().Parent()->SetActive(true);
    layout->Object().SetActive(true);
    layout->Populate(rewards, true, false);
  }
  if (!ItemDescriptions) return;
  std::string text;
  for (const RewardGrant& reward : rewards) {
    text += (text.empty() ? "" : ", ") + RewardableItemView::GetDescription(reward.Id, reward.Amount, true);
  }
  ItemDescriptions->Text = text;
}

void LiveOpsPromoPopup::ShowCharacter(const CharacterConfiguration& configuration) {
  Character->Object().SetActive(configuration.IsEnabled);
  // Without a custom character, the view keeps the one it already has.
  if (!configuration.HasCustomCharacter()) return;
  PromoCharacter{configuration.RigName, configuration.SkinName, configuration.AnimationName}.ShowIn(
      *Character);
}

void LiveOpsPromoPopup::DoAction(const std::shared_ptr<LiveOpsPromptAction>& action) {
  // A null action counts as no purchase and goes on to the base class, which closes the popup.
  const bool isPurchase = std::dynamic_pointer_cast<PurchaseLiveOpsPromptAction>(action) != nullptr;
  // The offer may have ended at the moment of the tap.
  if (isPurchase && Services::Need<LiveOpsManager>().IsEventInvalidated(Id())) return;
  LiveOpsPopup::DoAction(action);
}

// Leaves out TextBeforeTimer, which Populate puts into a label of its own, and doesn't widen the
// container as the base class does.
void LiveOpsPromoPopup::SetTimerLabel(const std::string& timer) {
  TimerLabel->Text = timer;
}
