#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"

class BoosterWheelPopupComponentView;
class ShopNodeProfile;
class ShopProgressBarPopupComponentView;
class ShopProgressProfile;

/// Stands before each level of a shop. Whoever leaves a shop starts it anew the next time.
class EnterShopPopup : public Popup {
 public:
  static constexpr const char* ClassName = "EnterShopPopup";

  Handle<Label> ShopTitleText, ShopFlavorText;
  Handle<Button> EnterLevelButton;
  Handle<BoosterWheelPopupComponentView> BoosterWheel;
  Handle<ShopProgressBarPopupComponentView> ProgressBar;
  std::shared_ptr<::ShopProgressProfile> ProgressProfile;
  std::shared_ptr<::ShopNodeProfile> ShopNodeProfile;

  void Describe(Fields& fields) override;
  /// Selects the level, too.
  void Initialize(std::shared_ptr<::ShopNodeProfile> shop);
  void OnStart() override;
  /// Between two levels the player is asked first.
  void Back() override;
  void Close() override;
  void DidClose() override;
  void Clean() override;
  void PrepareForTutorials() override;
  void CleanupFromTutorials() override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void EnterLevel();
  void LeaveShop();
  bool IsInLevel() const;

  /// Where it leads once it has closed; empty: nowhere.
  std::string _nextScene;
};
