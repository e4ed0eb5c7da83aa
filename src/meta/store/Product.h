#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/economy/RewardGrant.h"
#include "framework/localization/LocalizedText.h"

enum class CostType { InGameCoins = 0, RealCurrency = 1 };

/// A product sold in the store.
class Product : public Describable {
 public:
  // Identifiers of products without a reward. The code that sells them implements their effect.
  static constexpr const char* GateSkip = "gate_skip";
  static constexpr const char* MissionSkip = "mission_skip";
  static constexpr const char* DeliveryTimeExtension = "delivery_extend-time";
  /// Part of the identifiers of the products that are sold when no moves are left.
  static constexpr const char* ExtraMoves = "extra_moves";

  /// Layout of a product's cell in the coin store.
  struct DisplayOptions {
    static constexpr const char* Normal = "";
    static constexpr const char* Tall = "Tall";
    static constexpr const char* Promo = "PromoBundle";
  };

  /// Key in the catalogue. "default_" followed by an identifier makes this the default product for that
  /// identifier.
  std::string UniqueId;
  /// For tracking; may be empty.
  std::string DevName;
  /// Meaning of the product: a reward id, an identifier such as "gate_skip", or the name of a coin pack. Also
  /// the name of its icon, if it has one.
  std::string Identifier;
  /// For products that cost real money.
  std::string Sku;
  std::string DisplayType = DisplayOptions::Normal;
  LocalizedText OptionalTitle;
  LocalizedText OptionalDescription;
  ::CostType CostType = ::CostType::RealCurrency;
  /// Price in coins. For real money, the price used if the price list lacks the SKU. Negative if no price is
  /// set.
  float CoinCostAmount = -1;
  std::vector<RewardGrant> Rewards;
  bool IsOnSale = false;
  LocalizedText OptionalBadgeText;
  /// The product before a sale. Null without a sale.
  std::shared_ptr<const Product> OriginalProduct;
  /// Event that ends once this product is paid for: its `LiveOpsEventData::UniqueId`, or its key if it has no
  /// such data. None for products that can be bought again.
  std::optional<std::string> SoldOnceBy;

  void Describe(Fields& fields) override;
  virtual std::shared_ptr<Product> Copy() const { return std::make_shared<Product>(*this); }

  const std::string& GetDisplayIdentifier() const { return Identifier; }
  std::string GetTrackingUid() const;
  /// Products for coins can't be sold without a price.
  bool HasPrice() const { return CostType == CostType::RealCurrency || CoinCostAmount >= 0; }
  /// In coins, or in the currency of the price list.
  float GetCost() const;
  /// The price in whole coins.
  int GetCoinCost() const { return static_cast<int>(GetCost()); }
  /// Price as text for the player: "x1 350".
  std::string GetCoinCostText() const;
  /// Falls back to the name of the identifier. Empty if there is none.
  std::string GetTitle() const;
  bool HasBadge() const { return !OptionalBadgeText.DefaultTitle.empty(); }
};

/// List price of each SKU. SKUs are requested from the store in this order.
const OrderedMap<std::string, float>& GetListPrices();
