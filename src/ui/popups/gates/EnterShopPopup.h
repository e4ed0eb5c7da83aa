#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"
#include "ui/tutorials/PopupTutorialInterfaces.h"

class BoosterWheelPopupComponentView;
class DebugLevelView;
class KQWorldProfile;
class ShopNodeProfile;
class ShopProgressBarPopupComponentView;

/// Shown before each level of a shop. Leaving the shop resets its progress.
class EnterShopPopup : public Popup, public IPopupButtonTutorial {
 public:
  static constexpr const char* ClassName = "EnterShopPopup";

  Handle<Label> ShopTitleText, ShopFlavorText;
  Handle<Button> EnterLevelButton;
  Handle<BoosterWheelPopupComponentView> BoosterWheel;
  Handle<ShopProgressBarPopupComponentView> ProgressBar;
  /// Only in debug builds.
  Handle<DebugLevelView> DebugView;
  std::shared_ptr<::ShopNodeProfile> ShopNodeProfile;

  void Describe(Fields& fields) override;
  Button* GetButtonForTutorial() const override { return EnterLevelButton.Get(); }
  /// Also selects the level.
  void Initialize(std::shared_ptr<::ShopNodeProfile> shop, std::shared_ptr<KQWorldProfile> world);
  void OnStart() override;
  /// Asks for confirmation between two levels.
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

  /// Scene to load after closing. Empty: none.
  std::string _nextScene;
};
