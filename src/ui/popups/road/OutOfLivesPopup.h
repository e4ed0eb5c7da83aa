#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"

class FacebookButtonRig;
class HeartDisplayPopupComponentView;
class LivesModule;
class Product;

/// The ways to more lives: they can be bought, and friends can be asked for them.
class OutOfLivesPopup : public Popup {
 public:
  static constexpr const char* ClassName = "OutOfLivesPopup";

  Handle<Button> BuyButton;
  Handle<FacebookButtonRig> FacebookButton;
  Handle<EngineObject> BuyButtonCoinContainer;
  Handle<Label> BuyButtonCoinCost, RefillDescription, RefillTitle;
  /// Optional: the lives that the player has.
  Handle<HeartDisplayPopupComponentView> HeartPanel;
  /// Optional: a video for some lives. Hidden while none may be watched.
  Handle<Button> VideoButton;

  void Describe(Fields& fields) override;
  void OnStart() override;
  /// The source stands in analytics. In a level, going without lives runs the second action.
  void Populate(const std::string& source, Action onObtained, Action onFailed);
  void Buy();
  void AttemptVideoForLives();
  void Back() override;

 protected:
  void OnFrame() override;

 private:
  void RefreshVideoAdButton();
  void OnPurchaseSuccess();
  void AskOrConnect();
  void AfterConnecting();
  void SetRefillDescription(int livesCanBuyAmount);
  void ShowHearts(int missing);

  /// With as many lives as were missing when the popup came; null when the store has none.
  std::shared_ptr<const Product> _livesProduct;
  int _livesCanBuyAmount = 0;
  int _shownMissing = -1;
  std::string _source;
  Action _onObtained, _onFailed;
};
