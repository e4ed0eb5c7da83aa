#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/economy/RewardGrant.h"
#include "framework/localization/LocalizedText.h"

enum class CostType { InGameCoins = 0, RealCurrency = 1 };

/// Something that the store sells.
class Product : public Describable {
 public:
  // The identifiers of what grants no reward: whoever sells it does the rest.
  static constexpr const char* GateSkip = "gate_skip";
  static constexpr const char* MissionSkip = "mission_skip";
  static constexpr const char* DeliveryTimeExtension = "delivery_extend-time";
  /// Part of the identifiers of all extra moves.
  static constexpr const char* ExtraMoves = "extra_moves";

  /// How the coin store lays out a product's cell.
  struct DisplayOptions {
    static constexpr const char* Normal = "";
    static constexpr const char* Tall = "Tall";
    static constexpr const char* Promo = "PromoBundle";
  };

  /// The catalogue's key. "default_" and an identifier makes this what that identifier stands for.
  std::string UniqueId;
  /// For tracking; may be empty.
  std::string DevName;
  /// What it is: the id of a reward, "gate_skip", the name of a coin pack. Also names its icon.
  std::string Identifier;
  /// Of a product that costs real money.
  std::string Sku;
  std::string DisplayType = DisplayOptions::Normal;
  LocalizedText OptionalTitle;
  LocalizedText OptionalDescription;
  ::CostType CostType = ::CostType::RealCurrency;
  /// For real money: the price when the list of prices lacks the SKU. Below 0 when nobody has set one.
  float CoinCostAmount = -1;
  std::vector<RewardGrant> Rewards;
  bool IsOnSale = false;
  LocalizedText OptionalBadgeText;
  /// As it was before a sale; null outside one.
  std::shared_ptr<const Product> OriginalProduct;
  /// The event that sells this once, by the unique id of its record or, without a record, by its key. It ends
  /// with the payment. None for products that can be bought again.
  std::optional<std::string> SoldOnceBy;

  void Describe(Fields& fields) override;
  virtual std::shared_ptr<Product> Copy() const { return std::make_shared<Product>(*this); }

  const std::string& GetDisplayIdentifier() const { return Identifier; }
  std::string GetTrackingUid() const;
  /// What costs coins isn't sold before somebody has said how many.
  bool HasPrice() const { return CostType == CostType::RealCurrency || CoinCostAmount >= 0; }
  /// In coins, or in the money of the list prices.
  float GetCost() const;
  /// What is paid: whole coins.
  int GetCoinCost() const { return static_cast<int>(GetCost()); }
  /// The same as the player reads it: "x1 350".
  std::string GetCoinCostText() const;
  std::string GetTitle() const;
  bool HasBadge() const { return !OptionalBadgeText.DefaultTitle.empty(); }
};

/// What each SKU costs where the store has no local price, in the order in which they are asked for.
const OrderedMap<std::string, float>& GetListPrices();
