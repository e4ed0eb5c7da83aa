#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/economy/RewardGrant.h"
#include "framework/values/LocalizedText.h"

enum class CostType { InGameCoins, RealCurrency };

/// Something that the store sells.
class Product : public Describable {
 public:
  /// The key in the catalogue.
  std::string UniqueId;
  /// Names it in analytics, when there is one.
  std::string DevName;
  /// What it is, and its icon: a reward or booster id, "gate_skip", "coins-tub".
  std::string Identifier;
  /// Its name in the phone's store.
  std::string Sku;
  /// The look of its cell in the coin store.
  std::string DisplayType;
  LocalizedText OptionalTitle;
  LocalizedText OptionalDescription;
  ::CostType CostType = ::CostType::RealCurrency;
  float CoinCostAmount = 0;
  std::vector<RewardGrant> Rewards;
  bool IsOnSale = false;
  LocalizedText OptionalBadgeText;
  /// What it was before the sale; null when it is on no sale.
  std::shared_ptr<const Product> OriginalProduct;

  void Describe(Fields& fields) override;
};
