/*
 * Describes a store product for serialization and derives its price, title and tracking id, with
 * fallbacks for values that the product itself leaves empty.
 */
#include "meta/store/Product.h"

#include <algorithm>

#include "context/KQConstants.h"
#include "framework/economy/StorePrices.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/values/NormalNumberFormatter.h"

void Product::Describe(Fields& fields) {
  fields("UniqueId", UniqueId);
  fields("DevName", DevName);
  fields("Identifier", Identifier);
  fields("Sku", Sku);
  fields("DisplayType", DisplayType);
  fields("OptionalTitle", OptionalTitle);
  fields("OptionalDescription", OptionalDescription);
  fields("CostType", CostType);
  // The serialized name differs from the member's name, so data has to use "CostAmount".
  fields("CostAmount", CoinCostAmount);
  fields("Rewards", Rewards);
  fields("IsOnSale", IsOnSale);
  fields("OptionalBadgeText", OptionalBadgeText);
  fields("OriginalProduct", OriginalProduct, FieldRule::OmitNone);
  fields("SoldOnceBy", SoldOnceBy, FieldRule::OmitNone);
}

std::string Product::GetTrackingUid() const {
  if (!DevName.empty()) return DevName;
  return CostType == CostType::RealCurrency ? Sku : Identifier;
}

float Product::GetCost() const {
  const float own = std::max(0.0f, CoinCostAmount);
  // For real money, the list price of the Sku takes precedence. The product's own amount, with
  // negative values raised to 0, serves as the fallback.
  return CostType == CostType::RealCurrency ? GetListPrices().Get(Sku, own) : own;
}

std::string Product::GetCoinCostText() const {
  return KQConstants::CoinCostPrefix + SpaceNumberFormatter::DisplayInt(GetCoinCost(), "n0");
}

std::string Product::GetTitle() const {
  const std::string title = OptionalTitle.GetText();
  if (!title.empty() || !LocalizationManager::Instance) return title;
  // Only the first reward's amount is passed to the text. A product without rewards counts as 1.
  const int amount = Rewards.empty() ? 1 : Rewards.front().Amount;
  return LocalizationManager::Instance->FindText("DISPLAY_NAME_" + Identifier, {amount}).value_or("");
}

const OrderedMap<std::string, float>& GetListPrices() {
  // Built on the first call and kept, so the returned reference stays valid.
  static const OrderedMap<std::string, float> prices = [] {
    OrderedMap<std::string, float> prices;
    // The key joins kind and amount, and the amount is in hundredths: 499 gives a key ending in
    // "499" with the price 4.99.
    for (const auto& [kind, amounts] : StorePrices) {
      for (int amount : amounts)
        prices.Set(kind + std::to_string(amount), static_cast<float>(amount / 100.0));
    }
    return prices;
  }();
  return prices;
}
