#pragma once

#include "framework/content/LiveOpsVariableProfile.h"
#include "meta/store/Product.h"

/// A part of what the store sells.
class StoreProductsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "StoreProductsProfile";
  // The keys that it stands behind: for real money and for coins, what is always there and what comes and
  // goes.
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

/// What the coin store's screen shows.
class StoreFrontProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "StoreFrontProfile";
  static constexpr const char* ContentVariableKey = "Store.Front";

  /// The products' unique ids, in order.
  std::vector<std::string> DisplayProductList;
  /// What the shopkeeper may say.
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

/// A product's special look.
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

  /// By the id in the list of the front.
  OrderedMap<std::string, ProductVisualOverrides> VisualOverridesByProductIdentifier;

  StoreVisualsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override {
    LiveOpsVariableProfile::Describe(fields);
    fields("VisualOverridesByProductIdentifier", VisualOverridesByProductIdentifier);
  }
};
