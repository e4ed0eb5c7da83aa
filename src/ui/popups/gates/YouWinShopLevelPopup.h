#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"

class ShopNodeProfile;
class ShopProgressBarPopupComponentView;

/// A level of a shop was won: on to the next one, or to the shop's box and the map.
class YouWinShopLevelPopup : public Popup {
 public:
  static constexpr const char* ClassName = "YouWinShopLevelPopup";
  Handle<Label> ShopTitleText, ShopFlavorText, YourScore;
  Handle<Button> NextBtn;
  Handle<ShopProgressBarPopupComponentView> ProgressBar;

  void Describe(Fields& fields) override;
  void Populate(std::shared_ptr<ShopNodeProfile> shop, int score);
  void OnStart() override;
  /// The only way: without it the player would stay in the ended level.
  void Back() override;
  void Clean() override;

 protected:
  void OnEnable() override;

 private:
  void EnterNextShopLevel();

  std::shared_ptr<ShopNodeProfile> _shop;
  bool _isShopCompleted = false;
};
