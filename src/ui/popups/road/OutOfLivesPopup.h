#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"

class HeartDisplayPopupComponentView;
class LivesModule;
class Product;

/// Sells the lives that are missing. Nothing else gives lives yet: there are no friends to ask and no videos.
class OutOfLivesPopup : public Popup {
 public:
  static constexpr const char* ClassName = "OutOfLivesPopup";

  Handle<Button> BuyButton;
  Handle<EngineObject> BuyButtonCoinContainer;
  Handle<Label> BuyButtonCoinCost, RefillDescription, RefillTitle;
  /// Optional: the lives that the player has.
  Handle<HeartDisplayPopupComponentView> HeartPanel;

  void Describe(Fields& fields) override;
  void OnStart() override;
  /// The source stands in analytics. In a level, going without lives runs the second action.
  void Populate(const std::string& source, Action onObtained, Action onFailed);
  void Buy();
  void Back() override;

 protected:
  void OnFrame() override;

 private:
  void OnPurchaseSuccess();
  void SetRefillDescription(int livesCanBuyAmount);
  void ShowHearts(int missing);

  /// With as many lives as were missing when the popup came; null when the store has none.
  std::shared_ptr<const Product> _livesProduct;
  int _livesCanBuyAmount = 0;
  int _shownMissing = -1;
  std::string _source;
  Action _onObtained, _onFailed;
};
