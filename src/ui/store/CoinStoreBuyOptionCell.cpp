/*
 * Fills one row of the coin store from a product: price, rewards, tags and background. Populate
 * can run many times on the same row, so it also hides or empties the parts that the new product
 * doesn't use. Without a price, the row shows a loading text and its button is disabled. Old
 * values come from the product's OriginalProduct and only appear where they differ from the
 * current ones.
 */
#include "ui/store/CoinStoreBuyOptionCell.h"

#include <algorithm>

#include "engine/resources/ObjectLink.h"
#include "framework/core/MapValue.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/values/NormalNumberFormatter.h"
#include "level/view/content/BoosterContent.h"
#include "liveops/store/StoreManager.h"
#include "meta/rewards/RewardIds.h"

namespace {

void ShowPart(const Handle<EngineObject>& part, bool isShown) {
  if (part) part->SetActive(isShown);
}

// Returns null if there is no coin reward. The result points into product.Rewards, so it is only
// valid while the product exists and that list is unchanged.
const RewardGrant* FindCoins(const Product& product) {
  const auto coins = std::ranges::find(product.Rewards, RewardIds::Coin, &RewardGrant::Id);
  return coins == product.Rewards.end() ? nullptr : &*coins;
}

}  // namespace

void CoinStoreBuyOptionCell::Describe(Fields& fields) {
  fields("Rewards", Rewards, FieldRule::Required);
  fields("CoinAmount", CoinAmount, FieldRule::Required);
  fields("Price", Price, FieldRule::Required);
  fields("CoinIcon", CoinIcon, FieldRule::Required);
  fields("BuyButton", BuyButton, FieldRule::Required);
  fields("BackgroundImage", BackgroundImage, FieldRule::Required);
  fields("SpriteOverrideOptions", SpriteOverrideOptions);
  fields("OldCoinAmountContainer", OldCoinAmountContainer);
  fields("OldCoinAmount", OldCoinAmount);
  fields("OldPriceContainer", OldPriceContainer);
  fields("OldPriceAmount", OldPriceAmount);
  fields("Description", Description);
  fields("SaleTag", SaleTag);
  fields("Badge", Badge);
  fields("BadgeLabel", BadgeLabel);
  fields("SparkleBackground", SparkleBackground);
  fields("CellAnimator", CellAnimator);
  fields("ButtonAnimator", ButtonAnimator);
}

void CoinStoreBuyOptionCell::OnCreate() {
  // Subscribes once, since rows are reused for other products.
  BuyButton->Clicked.ListenForever([this] { SafeInvoke(_buyAction); });
}

void CoinStoreBuyOptionCell::Populate(const Product& product, Action buyAction,
                                      const ProductVisualOverrides* look) {
  // The listener from OnCreate reads this member at the moment of the click, so a reused row buys
  // the product it now shows.
  _buyAction = std::move(buyAction);
  SetPrice(product);
  SetRewards(product);
  SetBackground(look);
  ShowPart(SaleTag, product.IsOnSale);
  ShowPart(Badge, product.HasBadge());
  if (BadgeLabel) BadgeLabel->Text = product.OptionalBadgeText.GetText();
  if (Description) Description->Text = product.DisplayType.empty() ? "" : product.GetTitle();
}

void CoinStoreBuyOptionCell::SetPrice(const Product& product) {
  const StoreManager& store = Services::Need<StoreManager>();
  const bool isForMoney = product.CostType == CostType::RealCurrency;
  const std::string price = isForMoney ? store.GetPriceForProduct(product)
                                       : SpaceNumberFormatter::DisplayInt(product.GetCoinCost(), "n0");
  BuyButton->IsInteractable = !price.empty();
  Price->Text = price.empty() ? LocalizationManager::Instance->Localize("LOADING") : price;

  const std::string old =
      isForMoney && product.OriginalProduct ? store.GetPriceForProduct(*product.OriginalProduct) : "";
  // Compares the formatted texts. An old price of 9.99 shows beside 4.99, but not beside another
  // 9.99 or while the current price is still loading.
  ShowPart(OldPriceContainer, !old.empty() && !price.empty() && old != price);
  if (OldPriceAmount) OldPriceAmount->Text = old;
}

void CoinStoreBuyOptionCell::SetRewards(const Product& product) {
  std::vector<RewardGrant> shown = product.Rewards;
  // Replaces the icon for coins by the pack's own picture, if it has one, and shows it first.
  const auto coins = std::ranges::find(shown, RewardIds::Coin, &RewardGrant::Id);
  if (coins != shown.end()) {
    // Moves the coins to the front and keeps the order of the rest: booster, coins, key becomes
    // coins, booster, key.
    std::rotate(shown.begin(), coins, coins + 1);
    if (BoosterContent::GetIcon(product.GetDisplayIdentifier()))
      shown.front().Id = product.GetDisplayIdentifier();
  }
  Rewards->Populate(shown, true, false);
  CoinAmount->Text = shown.empty() ? "" : RewardableItemView::GetAmount(shown.front());

  // Reads the product's own list, because the first entry of shown may have been moved there or
  // may have had its Id replaced by the pack's.
  const bool startsWithCoins = !product.Rewards.empty() && product.Rewards.front().Id == RewardIds::Coin;
  const int amount = startsWithCoins ? product.Rewards.front().Amount : 0;
  CoinIcon->SetActive(startsWithCoins);
  const RewardGrant* old =
      startsWithCoins && product.OriginalProduct ? FindCoins(*product.OriginalProduct) : nullptr;
  // If the original pack had 1000 coins and this one has 1500, the 1000 is shown. Equal amounts,
  // or an original without coins, hide it.
  ShowPart(OldCoinAmountContainer, old && old->Amount != amount);
  if (OldCoinAmount) OldCoinAmount->Text = old ? SpaceNumberFormatter::DisplayInt(old->Amount, "n0") : "";
}

void CoinStoreBuyOptionCell::SetBackground(const ProductVisualOverrides* look) {
  const auto* key =
      look ? FindIn<std::string>(look->VisualOverrides, ProductVisualOverrideTypes::CellBackgroundImageKey)
           : nullptr;
  auto sprite = key ? SpriteOverrideOptions.Get(*key) : nullptr;
  // A sprite can only be found through a key, so testing sprite first also protects *key from a
  // null pointer.
  ShowPart(SparkleBackground, sprite && *key == ProductVisualOverrideOptions::CellBackground_OrangeRays);
  // Covers a missing look, a look without a background key and a key that has no sprite.
  if (!sprite) sprite = SpriteOverrideOptions.Get(ProductVisualOverrideOptions::CellBackground_Default);
  if (sprite) BackgroundImage->Sprite = sprite;
}
