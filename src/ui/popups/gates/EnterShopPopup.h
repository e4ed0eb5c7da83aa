#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"
#include "ui/tutorials/PopupTutorialInterfaces.h"

class BoosterWheelPopupComponentView;
class DebugLevelView;
class KQWorldProfile;
class ShopNodeProfile;
class ShopProgressBarPopupComponentView;

/// Stands before each level of a shop. Whoever leaves a shop starts it anew the next time.
class EnterShopPopup : public Popup, public IPopupButtonTutorial {
 public:
  static constexpr const char* ClassName = "EnterShopPopup";

  Handle<Label> ShopTitleText, ShopFlavorText;
  Handle<Button> EnterLevelButton;
  Handle<BoosterWheelPopupComponentView> BoosterWheel;
  Handle<ShopProgressBarPopupComponentView> ProgressBar;
  /// In developers' builds.
  Handle<DebugLevelView> DebugView;
  std::shared_ptr<::ShopNodeProfile> ShopNodeProfile;

  void Describe(Fields& fields) override;
  Button* GetButtonForTutorial() const override { return EnterLevelButton.Get(); }
  /// Selects the level, too.
  void Initialize(std::shared_ptr<::ShopNodeProfile> shop, std::shared_ptr<KQWorldProfile> world);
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
