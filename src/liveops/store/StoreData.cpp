/*
 * Builds the store's catalogue from the product profiles and finds products by unique id, with a
 * default product as the fallback.
 */
#include "liveops/store/StoreData.h"

#include "framework/core/Log.h"

namespace {
const Logger logger("StoreData");
}

StoreData::StoreData(const std::vector<const StoreProductsProfile*>& products, const StoreFrontProfile& front,
                     const StoreVisualsProfile& visuals)
    : StoreFrontData(front), VisualOverridesData(visuals) {
  for (const StoreProductsProfile* profile : products) {
    for (const ProductPtr& product : profile->AvailableProducts) {
      if (!product) continue;
      if (!product->HasPrice()) {
        logger.Error("the product {0} has no price and is not sold", product->UniqueId);
        continue;
      }
      // Add refuses an id that is already present. A product without a price was skipped above, so
      // it neither takes an id nor counts as a duplicate.
      if (_products.Add(product->UniqueId, product)) continue;
      logger.Error("there are two products {0}", product->UniqueId);
      _hasDuplicates = true;
    }
  }
}

StoreData::ProductPtr StoreData::GetProduct(const std::string& id) const {
  const ProductPtr product = _products.Get(id);
  return product ? product : GetDefaultProduct(id);
}

StoreData::ProductPtr StoreData::GetDefaultProduct(const std::string& identifier) const {
  // For example, "lives" is looked up as "default_lives".
  return _products.Get("default_" + identifier);
}
