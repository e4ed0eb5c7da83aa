#include "meta/store/Product.h"

void Product::Describe(Fields& fields) {
  fields("UniqueId", UniqueId);
  fields("DevName", DevName);
  fields("Identifier", Identifier);
  fields("Sku", Sku);
  fields("DisplayType", DisplayType);
  fields("OptionalTitle", OptionalTitle);
  fields("OptionalDescription", OptionalDescription);
  fields("CostType", CostType);
  fields("CoinCostAmount", CoinCostAmount);
  fields("Rewards", Rewards);
  fields("IsOnSale", IsOnSale);
  fields("OptionalBadgeText", OptionalBadgeText);
  fields("OriginalProduct", OriginalProduct);
}
