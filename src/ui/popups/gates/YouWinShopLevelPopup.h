#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"

class ShopNodeProfile;
class ShopProgressBarPopupComponentView;

/// Shown after winning a level of a shop. Leads to the next level, or to the shop's reward and the map.
class YouWinShopLevelPopup : public Popup {
 public:
  static constexpr const char* ClassName = "YouWinShopLevelPopup";
  Handle<Label> ShopTitleText, ShopFlavorText, YourScore;
  Handle<Button> NextBtn;
  Handle<ShopProgressBarPopupComponentView> ProgressBar;

  void Describe(Fields& fields) override;
  void Populate(std::shared_ptr<ShopNodeProfile> shop, int score);
  void OnStart() override;
  /// Acts like the button, because closing alone would leave the player in the finished level.
  void Back() override;
  void Clean() override;

 protected:
  void OnEnable() override;

 private:
  void EnterNextShopLevel();

  std::shared_ptr<ShopNodeProfile> _shop;
  bool _isShopCompleted = false;
};
