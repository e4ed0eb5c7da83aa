#pragma once

#include "engine/animation/Animator.h"
#include "engine/utilities/SerializedDictionary.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/UiImage.h"
#include "ui/rewards/RewardableItemGroupView.h"

class Product;
class ProductVisualOverrides;

/// A pack in the coin store with its price. If a sale changes the price or the amount, the old value is also
/// shown, crossed out.
class CoinStoreBuyOptionCell : public ListCell {
 public:
  static constexpr const char* ClassName = "CoinStoreBuyOptionCell";
  using Action = std::function<void()>;

  Handle<RewardableItemGroupView> Rewards;
  Handle<Label> CoinAmount, Price;
  Handle<EngineObject> CoinIcon;
  Handle<Button> BuyButton;
  Handle<UiImage> BackgroundImage;
  SerializedSpriteDictionary SpriteOverrideOptions;
  // The following members are optional.
  Handle<EngineObject> OldCoinAmountContainer, OldPriceContainer;
  Handle<Label> OldCoinAmount, OldPriceAmount, Description;
  Handle<EngineObject> SaleTag, Badge, SparkleBackground;
  Handle<Label> BadgeLabel;
  Handle<Animator> CellAnimator, ButtonAnimator;

  void Describe(Fields& fields) override;
  /// look may be null.
  void Populate(const Product& product, Action buyAction, const ProductVisualOverrides* look);

 protected:
  void OnCreate() override;

 private:
  void SetPrice(const Product& product);
  void SetRewards(const Product& product);
  void SetBackground(const ProductVisualOverrides* look);

  Action _buyAction;
};
