#pragma once

#include "liveops/store/StoreProfiles.h"

/// Snapshot of the store's products.
class StoreData {
 public:
  using ProductPtr = std::shared_ptr<const Product>;

  StoreData() = default;
  /// If several products have the same unique id, the first one is used.
  StoreData(const std::vector<const StoreProductsProfile*>& products, const StoreFrontProfile& front,
            const StoreVisualsProfile& visuals);

  /// Finds a product by its unique id, or else the default product for that identifier. Returns null if there
  /// is none.
  ProductPtr GetProduct(const std::string& id) const;
  ProductPtr GetDefaultProduct(const std::string& identifier) const;
  std::vector<ProductPtr> GetAllProducts() const { return _products.Values(); }

  /// Returns whether several products had the same id. Only the first of them is available.
  bool HasDuplicates() const { return _hasDuplicates; }

  /// Unique ids of the coin store's products, in order.
  const std::vector<std::string>& ProductIdentifiersInDisplayOrder() const {
    return StoreFrontData.DisplayProductList;
  }
  StoreFrontProfile StoreFrontData;
  StoreVisualsProfile VisualOverridesData;

 private:
  OrderedMap<std::string, ProductPtr> _products;
  bool _hasDuplicates = false;
};
