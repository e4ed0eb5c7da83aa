#pragma once

#include "framework/content/LiveOpsVariableProfile.h"
#include "framework/profiles/WithoutNulls.h"
#include "meta/store/PricingConsiderations.h"
#include "meta/store/Product.h"

/// Changes the price of a product depending on a value.
class PricingScheme : public Describable {
 public:
  struct Price {
    /// Smallest value for which the price applies, up to the bound of the next price. The first price also
    /// applies to smaller values.
    float LowerBound = 0;
    float Multiplier = 0;

    void Describe(Fields& fields) {
      fields("LowerBound", LowerBound);
      fields("Multiplier", Multiplier);
    }
  };

  std::vector<Price> Prices;
  /// Name of the value that determines the price.
  std::string AffectedBy;

  void Describe(Fields& fields) override {
    fields("Prices", Prices);
    fields("AffectedBy", AffectedBy);
  }
  float GetMultiplier(const PricingConsiderations& considerations) const;
};

/// A product with an optional pricing scheme.
class DynamicProduct : public Product {
 public:
  std::string OptionalPricingSchemeId;

  void Describe(Fields& fields) override {
    Product::Describe(fields);
    fields("OptionalPricingSchemeId", OptionalPricingSchemeId);
  }
  std::shared_ptr<Product> Copy() const override { return std::make_shared<DynamicProduct>(*this); }
};

/// Offers of additional moves for a level.
class DynamicExtraMovesStoreProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "DynamicExtraMovesStoreProfile";
  static constexpr const char* ContentVariableKey = "Store.Soft.ExtraMoves";

  /// Offers within a level, in order. The last one is repeated.
  std::vector<std::shared_ptr<const DynamicProduct>> Products;
  OrderedMap<std::string, PricingScheme> PricingSchemes;

  DynamicExtraMovesStoreProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override {
    LiveOpsVariableProfile::Describe(fields);
    DescribeWithoutNulls(fields, "Products", Products);
    fields("PricingSchemes", PricingSchemes);
  }
  /// Returns false if an offer has no price in coins, since it couldn't be sold.
  bool IsValid() const override;
  /// Returns the offer with its price, or null if there is none. offerNumber starts at 1.
  std::shared_ptr<const Product> GetExtraMoves(int offerNumber,
                                               const PricingConsiderations& considerations) const;
};
