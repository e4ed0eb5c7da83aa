#pragma once

#include "engine/animation/Animator.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/UiImage.h"
#include "presentation/popups/Popup.h"

class Product;

/// Sells boosters of one kind for coins.
class BoosterPurchasePopup : public Popup {
 public:
  static constexpr const char* ClassName = "BoosterPurchasePopup";
  static constexpr const char* PulseState = "ANIM_BoosterIcon_Pulse";
  using ProductPtr = std::shared_ptr<const Product>;

  Handle<Label> DisplayName, Description, AmountToPurchaseLabel, CostInCoinsLabel;
  Handle<Button> BuyButton;
  Handle<UiImage> ImageIcon;
  Handle<Animator> BoosterPurchaseAnimator;
  /// Seconds between the purchase and closing.
  float FireworksAnimationTime = 1;
  /// Optional: without them the popup closes immediately.
  Handle<EngineObject> OnPurchaseFireworks;

  void Describe(Fields& fields) override;
  void OnStart() override;
  /// Closes if there is nothing to sell. One of the actions runs after the popup has been answered.
  void Populate(ProductPtr booster, std::string source, Action onSuccess, Action onFailOrClose);
  void AttemptBoosterPurchase();
  void Back() override;

 private:
  void RefreshBoosterProduct(ProductPtr product);
  void StoreDataWasRefreshed();
  void OnPurchaseSuccess();
  void CloseAndRun(const Action& action);

  ProductPtr _boosterProduct;
  std::string _boosterPurchaseSource;
  Action _onPurchaseSuccess, _onPurchaseFailOrClose;
  Subscription _storeChanges;
};
