#pragma once

#include "framework/content/LiveOpsVariableProfile.h"
#include "meta/store/Product.h"

/// A part of the store's products.
class StoreProductsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "StoreProductsProfile";
  // Content keys of this class: standard and promotional products, for real money and for coins.
  static constexpr const char* StoreIAPSupplierKey = "Store.IAP.Standard";
  static constexpr const char* StoreSoftSupplierKey = "Store.Soft.Standard";
  static constexpr const char* PromoHardSupplierKey = "Store.IAP.Custom";
  static constexpr const char* PromoSoftSupplierKey = "Store.Soft.Custom";

  std::vector<std::shared_ptr<const Product>> AvailableProducts;

  StoreProductsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override {
    LiveOpsVariableProfile::Describe(fields);
    fields("AvailableProducts", AvailableProducts);
  }
};

/// Contents of the coin store's screen.
class StoreFrontProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "StoreFrontProfile";
  static constexpr const char* ContentVariableKey = "Store.Front";

  /// Unique ids of the products, in order.
  std::vector<std::string> DisplayProductList;
  /// Texts of the shopkeeper.
  GroupedLocalizedText DialogueText;

  StoreFrontProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override {
    LiveOpsVariableProfile::Describe(fields);
    fields("DisplayProductList", DisplayProductList);
    fields("DialogueText", DialogueText);
  }
};

/// Keys of ProductVisualOverrides::VisualOverrides.
struct ProductVisualOverrideTypes {
  static constexpr const char* CellBackgroundImageKey = "CellBackgroundImageKey";
};

/// Values of ProductVisualOverrides::VisualOverrides.
struct ProductVisualOverrideOptions {
  static constexpr const char* CellBackground_OrangeRays = "CellBackground_OrangeRays";
  static constexpr const char* CellBackground_Default = "CellBackground_Default";
};

/// Special appearance of a product.
class ProductVisualOverrides : public Describable {
 public:
  std::string ProductIdentifier;
  OrderedMap<std::string, AnyValue> VisualOverrides;

  void Describe(Fields& fields) override {
    fields("ProductIdentifier", ProductIdentifier);
    fields("VisualOverrides", VisualOverrides);
  }
};

class StoreVisualsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "StoreVisualsProfile";
  static constexpr const char* ContentVariableKey = "Store.Visuals";

  /// By the id in the store's product list.
  OrderedMap<std::string, ProductVisualOverrides> VisualOverridesByProductIdentifier;
  /// Accepted in content, but has no effect.
  bool DisplayOldVersionOfCoinStore = false;

  StoreVisualsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override {
    LiveOpsVariableProfile::Describe(fields);
    fields("VisualOverridesByProductIdentifier", VisualOverridesByProductIdentifier);
    fields("DisplayOldVersionOfCoinStore", DisplayOldVersionOfCoinStore);
  }
};
