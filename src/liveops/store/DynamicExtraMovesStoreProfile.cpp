/*
 * Picks the coin offer for a request for more moves and scales its price by the multiplier that a
 * pricing scheme finds for a named value.
 */
#include "liveops/store/DynamicExtraMovesStoreProfile.h"

#include <algorithm>

float PricingScheme::GetMultiplier(const PricingConsiderations& considerations) const {
  const float* value = considerations.Find(AffectedBy);
  if (!value || Prices.empty()) return 1;
  // Searches from the last price back, so Prices must be sorted by ascending bound: with bounds 0,
  // 10 and 20, a value of 15 stops at 10.
  const auto price = std::find_if(Prices.rbegin(), Prices.rend(),
                                  [&](const Price& price) { return price.LowerBound <= *value; });
  return price == Prices.rend() ? Prices.front().Multiplier : price->Multiplier;
}

bool DynamicExtraMovesStoreProfile::IsValid() const {
  return std::ranges::all_of(Products, [](const auto& product) {
    return product->CostType == CostType::InGameCoins && product->HasPrice();
  });
}

std::shared_ptr<const Product> DynamicExtraMovesStoreProfile::GetExtraMoves(
    int offerNumber, const PricingConsiderations& considerations) const {
  if (Products.empty()) return nullptr;
  // With three products, offer 5 is clamped to 3 and reads index 2.
  const auto& listed = Products[std::clamp(offerNumber, 1, static_cast<int>(Products.size())) - 1];
  const PricingScheme* scheme = listed ? PricingSchemes.Find(listed->OptionalPricingSchemeId) : nullptr;
  const float multiplier = scheme ? scheme->GetMultiplier(considerations) : 1;
  if (multiplier <= 0 || multiplier == 1) return listed;
  // The listed product is shared and const, so only a copy gets the scaled price.
  auto offer = listed->Copy();
  offer->CoinCostAmount *= multiplier;
  return offer;
}
