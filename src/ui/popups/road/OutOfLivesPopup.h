#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"

class FacebookButtonRig;
class HeartDisplayPopupComponentView;
class LivesModule;
class Product;

/// Offers ways to get lives: buying them, asking friends or watching a video.
class OutOfLivesPopup : public Popup {
 public:
  static constexpr const char* ClassName = "OutOfLivesPopup";

  Handle<Button> BuyButton;
  Handle<FacebookButtonRig> FacebookButton;
  Handle<EngineObject> BuyButtonCoinContainer;
  Handle<Label> BuyButtonCoinCost, RefillDescription, RefillTitle;
  /// Optional: the player's lives.
  Handle<HeartDisplayPopupComponentView> HeartPanel;
  /// Optional: lives for watching a video. Hidden while videos aren't allowed.
  Handle<Button> VideoButton;

  void Describe(Fields& fields) override;
  void OnStart() override;
  /// source is reported to analytics. onFailed only runs if source is `InLevel` and the player closes the
  /// popup.
  void Populate(const std::string& source, Action onObtained, Action onFailed);
  void Buy();
  void AttemptVideoForLives();
  void Back() override;

 protected:
  void OnFrame() override;

 private:
  void RefreshVideoAdButton();
  /// Remote content may give something other than the usual life.
  void ShowVideoReward();
  void OnPurchaseSuccess();
  void AskOrConnect();
  void AfterConnecting();
  void ShowOffer(int missing);
  void ShowHearts(int missing);

  /// Product with the number of lives that were missing when the popup opened. Null if the store has none.
  std::shared_ptr<const Product> _livesProduct;
  int _livesCanBuyAmount = 0;
  int _shownMissing = -1;
  std::string _source;
  Action _onObtained, _onFailed;
};
