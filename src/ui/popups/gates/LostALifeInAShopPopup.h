#pragma once

#include "ui/popups/road/LostALifePopup.h"

class ShopNodeProfile;
class ShopProgressBarPopupComponentView;

/// Shown after losing or leaving a level of a shop, which resets the shop. Leads back to the map.
class LostALifeInAShopPopup : public LostALifePopup {
 public:
  static constexpr const char* ClassName = "LostALifeInAShopPopup";
  Handle<ShopProgressBarPopupComponentView> ProgressBar;

  void Describe(Fields& fields) override;
  void PopulateWithShop(const ShopNodeProfile& shop, bool leftBeforePlaying, const std::string& levelId);
  void OnStart() override;
  /// Keeps the template's text, which says that the shop starts again.
  void SetDescription() override {}
  void ShowNoMoveLeft() override {}

 protected:
  void OnEnable() override;

 private:
  bool _didPopulate = false, _didLoseInFirstShopLevel = false;
};
