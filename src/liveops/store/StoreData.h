#pragma once

#include "liveops/store/StoreProfiles.h"

/// What the store sells at one time.
class StoreData {
 public:
  using ProductPtr = std::shared_ptr<const Product>;

  StoreData() = default;
  /// Of products with the same unique id the first one stays.
  StoreData(const std::vector<const StoreProductsProfile*>& products, const StoreFrontProfile& front,
            const StoreVisualsProfile& visuals);

  /// By its unique id, else the default one for that identifier. Null when there is none.
  ProductPtr GetProduct(const std::string& id) const;
  ProductPtr GetDefaultProduct(const std::string& identifier) const;
  std::vector<ProductPtr> GetAllProducts() const { return _products.Values(); }

  /// Some products were left out.
  bool HasDuplicates() const { return _hasDuplicates; }

  /// What the coin store shows, in order.
  const std::vector<std::string>& ProductIdentifiersInDisplayOrder() const {
    return StoreFrontData.DisplayProductList;
  }
  StoreFrontProfile StoreFrontData;
  StoreVisualsProfile VisualOverridesData;

 private:
  OrderedMap<std::string, ProductPtr> _products;
  bool _hasDuplicates = false;
};
