/*
 * Adapts the popup for a lost life to shops, with a level title and a progress bar that falls
 * back. PopulateWithShop works out which level was lost, and OnEnable plays the matching
 * animation.
 */
#include "ui/popups/gates/LostALifeInAShopPopup.h"

#include "engine/resources/ObjectLink.h"
#include "framework/localization/LocalizationManager.h"
#include "meta/catalogue/NodeProfile.h"
#include "presentation/popups/LevelEndPopups.h"
#include "ui/popups/gates/ShopProgressBarPopupComponentView.h"

void LostALifeInAShopPopup::Describe(Fields& fields) {
  LostALifePopup::Describe(fields);
  fields("ProgressBar", ProgressBar, FieldRule::Required);
}

void LostALifeInAShopPopup::PopulateWithShop(const ShopNodeProfile& shop, bool leftBeforePlaying,
                                             const std::string& levelId) {
  // Runs first, so that the title set below has the last word on the label.
  Populate(leftBeforePlaying);
  _didPopulate = true;
  // Any id other than that of the shop's last level counts as the first level.
  _didLoseInFirstShopLevel = levelId != shop.GetLastLevelInShopIdentifier();
  // Levels of shops have titles instead of numbers.
  LevelNumberLbl->Text = LocalizationManager::Instance->Localize(
      _didLoseInFirstShopLevel ? "SHOP_LEVEL_TITLE_1" : "SHOP_LEVEL_TITLE_2");
  ProgressBar->SetMysteryBoxImage(shop);
}

void LostALifeInAShopPopup::OnStart() {
  // Only closes the popup; no level is started from here.
  OnAnswer(ReplayBtn, [this] { Close(); });
}

void LostALifeInAShopPopup::OnEnable() {
  // Until the popup is populated, the base class's OnEnable is skipped too.
  if (!_didPopulate) return;
  // Delayed, because the progress bar's animator is enabled after this popup and then starts in its default
  // state.
  Delay([this] { ProgressBar->PlayProgressBarLosing(_didLoseInFirstShopLevel); }, 0);
  LostALifePopup::OnEnable();
}

Popup* LevelEndPopups::OpenLostShopPopup(std::shared_ptr<ShopNodeProfile> shop, bool leftBeforePlaying,
                                         const std::string& levelId) {
  // shop must not be null, as it is dereferenced here.
  return Open<LostALifeInAShopPopup>("Meta2_LostALifePopup", &LostALifeInAShopPopup::PopulateWithShop, *shop,
                                     leftBeforePlaying, levelId);
}
