#pragma once

#include "ui/popups/road/LostALifePopup.h"

class ShopNodeProfile;
class ShopProgressBarPopupComponentView;

/// A lost level of a shop, which throws the player back to the shop's start: the only way leads to the map.
class LostALifeInAShopPopup : public LostALifePopup {
 public:
  static constexpr const char* ClassName = "LostALifeInAShopPopup";
  Handle<ShopProgressBarPopupComponentView> ProgressBar;

  void Describe(Fields& fields) override;
  void PopulateWithShop(const ShopNodeProfile& shop, bool leftBeforePlaying, const std::string& levelId);
  void OnStart() override;
  /// The template says it.
  void SetDescription() override {}

 protected:
  void OnEnable() override;

 private:
  bool _didPopulate = false, _didLoseInFirstShopLevel = false;
};
