#pragma once

#include "framework/content/LiveOpsVariableProfile.h"
#include "framework/profiles/WithoutGaps.h"
#include "meta/store/Product.h"

/// What a price may depend on, by name.
using PricingConsiderations = OrderedMap<std::string, float>;

/// Makes a product dearer or cheaper by how things stand.
class PricingScheme : public Describable {
 public:
  struct Price {
    /// Counts from this value on, up to the next price's. The first price counts below its own, too.
    float LowerBound = 0;
    float Multiplier = 0;

    void Describe(Fields& fields) {
      fields("LowerBound", LowerBound);
      fields("Multiplier", Multiplier);
    }
  };

  std::vector<Price> Prices;
  /// The name of the consideration.
  std::string AffectedBy;

  void Describe(Fields& fields) override {
    fields("Prices", Prices);
    fields("AffectedBy", AffectedBy);
  }
  float GetMultiplier(const PricingConsiderations& considerations) const;
};

/// A product whose price may follow a scheme.
class DynamicProduct : public Product {
 public:
  std::string OptionalPricingSchemeId;

  void Describe(Fields& fields) override {
    Product::Describe(fields);
    fields("OptionalPricingSchemeId", OptionalPricingSchemeId);
  }
  std::shared_ptr<Product> Copy() const override { return std::make_shared<DynamicProduct>(*this); }
};

/// The moves that the player is offered when a level runs out of them.
class DynamicExtraMovesStoreProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "DynamicExtraMovesStoreProfile";
  static constexpr const char* ContentVariableKey = "Store.Soft.ExtraMoves";
  /// The consideration that tells how near the level's goal is, from 0 to 1; -1 when the level can't tell.
  static constexpr const char* AffectedByGoalProgress = "GoalProgress";

  /// One after the other within a level; the last one again and again.
  std::vector<std::shared_ptr<const DynamicProduct>> Products;
  OrderedMap<std::string, PricingScheme> PricingSchemes;

  DynamicExtraMovesStoreProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override {
    LiveOpsVariableProfile::Describe(fields);
    DescribeWithoutGaps(fields, "Products", Products);
    fields("PricingSchemes", PricingSchemes);
  }
  /// An offer without a price would be free.
  bool IsValid() const override;
  /// The offer at its price; the first one is number 1. Null when there is none.
  std::shared_ptr<const Product> GetExtraMoves(int offerNumber,
                                               const PricingConsiderations& considerations) const;
};
