/*
 * Sells an event's product from a prompt and provides the button's price. StartPrompt has to run
 * first, because it takes the product extension from the event's profile. Price, cost type and
 * purchase then each resolve the product again through GetProduct, so they follow changes in the
 * store. The purchase outcome arrives in a callback, which ends the run of a one-time offer and
 * tells the prompt whether it succeeded.
 */
#include "liveops/events/StoreLiveOps.h"

#include "context/KQAnalyticsOptions.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/values/NormalNumberFormatter.h"
#include "liveops/events/LiveOpsManager.h"
#include "liveops/store/IStoreUIController.h"
#include "liveops/store/StoreAnalytics.h"
#include "liveops/store/StoreManager.h"

namespace {
using EntryPoints = LiveOpsMessageEntryPointOptions;
}

void ProductLiveOpsExtension::Describe(Fields& fields) {
  LiveOpsExtension::Describe(fields);
  fields("IsOneTimePurchase", IsOneTimePurchase);
  fields("StoreDisplayPromptId", StoreDisplayPromptId);
  fields("ExternalProductId", ExternalProductId);
  fields("OverrideProduct", OverrideProduct, FieldRule::OmitNone);
}

// An override wins over the store's product, and OwnProduct is the last resort. The result is null
// if none of the three exists, so callers have to check it.
std::shared_ptr<const Product> ProductLiveOpsExtension::GetProduct() const {
  if (OverrideProduct) return OverrideProduct;
  const auto sold = Services::Need<StoreManager>().GetProduct(ExternalProductId);
  return sold ? sold : OwnProduct;
}

void CharacterConfiguration::Describe(Fields& fields) {
  fields("IsEnabled", IsEnabled);
  fields("RigName", RigName);
  fields("SkinName", SkinName);
  fields("AnimationName", AnimationName);
  fields("StoreBannerAnimationName", StoreBannerAnimationName);
}

bool PromoLiveOpsPrompt::StartPrompt(LiveOpsEventTracker& tracker) {
  // The button's action is started only if the base prompt could start, and its failure makes the
  // whole prompt fail. A button without an action is no obstacle.
  return SimpleLiveOpsPrompt::StartPrompt(tracker) &&
         (!BuyButton.Action || BuyButton.Action->StartPrompt(tracker));
}

void PromoLiveOpsPrompt::Describe(Fields& fields) {
  SimpleLiveOpsPrompt::Describe(fields);
  fields("BuyButton", BuyButton);
  fields("ImageForMessage", ImageForMessage);
  fields("ImageForStoreSlot", ImageForStoreSlot);
  fields("SaleBadgeText", SaleBadgeText);
  fields("DialogueTextForStore", DialogueTextForStore);
  fields("Character", Character);
}

bool PurchaseLiveOpsPromptAction::StartPrompt(LiveOpsEventTracker& tracker) {
  Product = tracker.Profile->GetExtension<ProductLiveOpsExtension>(tracker.Id);
  if (!Product) Product = std::make_shared<ProductLiveOpsExtension>();
  return true;
}

CostType PurchaseLiveOpsPromptAction::GetCostType() const {
  const auto product = Product ? Product->GetProduct() : nullptr;
  // Without a product the cost type is coins, although GetButtonText shows the loading text then.
  return product ? product->CostType : CostType::InGameCoins;
}

std::string PurchaseLiveOpsPromptAction::GetButtonText() const {
  const auto product = Product ? Product->GetProduct() : nullptr;
  std::string price;
  // The coin cost is part of the product and is available at once. Other prices come from the
  // device's store by way of StoreManager and can be empty at first.
  if (product && product->CostType == CostType::InGameCoins) {
    price = SpaceNumberFormatter::DisplayInt(product->GetCoinCost(), "n0");
  } else if (product) {
    price = Services::Need<StoreManager>().GetPriceForProduct(*product);
  }
  return price.empty() ? LocalizationManager::Instance->Localize("LOADING") : price;
}

void PurchaseLiveOpsPromptAction::DoAction(LiveOpsEventTracker tracker, Completion done) {
  const auto sold = Product ? Product->GetProduct() : nullptr;
  if (!sold) return;
  StoreAnalytics::SendMessagePurchase(*sold, tracker.Id.Key);
  // SoldOnceBy is set on a copy, because the resolved product is const and can be shared with
  // other users of the store.
  const auto product = sold->Copy();
  if (Product->IsOneTimePurchase) {
    // Identifies the run that the purchase uses up. Without a record, the message key takes the
    // place of the UniqueId.
    product->SoldOnceBy = tracker.Data ? tracker.Data->UniqueId : tracker.Id.Key;
  }
  // The callback holds copies of done and the run id and doesn't use this action, so it doesn't
  // depend on the action still existing when the outcome arrives.
  IStoreUIController::Buy(product, EntryPoints::MessagePurchase,
                          [done, run = product->SoldOnceBy](PurchaseOutcome outcome) {
                            switch (outcome) {
                              case PurchaseOutcome::Bought:
                                break;
                              // A pending payment reports false like a failed one, and the run
                              // isn't ended here.
                              case PurchaseOutcome::Pending:
                              case PurchaseOutcome::Failed:
                                return done(false);
                              // The prompt stays open, so that the player can try again.
                              default:
                                return;
                            }
                            // Without effect if the payment has already ended the run.
                            if (run) Services::Need<LiveOpsManager>().EndRun(*run);
                            done(true);
                          });
}

void OpenStoreLiveOpsPromptAction::DoAction(LiveOpsEventTracker tracker, Completion done) {
  Services::Need<IStoreUIController>().OpenCoinStore(OpenCoinStoreEntryPointOptions::IAMOpenStore);
  // Reports that the store was asked to open, not that anything was bought.
  done(true);
}
