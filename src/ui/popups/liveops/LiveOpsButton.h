#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"

class PurchaseLiveOpsPromptAction;

/// A button in an event's message.
class LiveOpsButton : public Component {
 public:
  static constexpr const char* ClassName = "LiveOpsButton";
  Handle<Button> Btn;
  Handle<Label> Lbl;

  void Describe(Fields& fields) override;
  virtual void SetText(const std::string& text);
};

/// A purchase button with the store's current price.
class LiveOpsPurchaseButton : public LiveOpsButton {
 public:
  static constexpr const char* ClassName = "LiveOpsPurchaseButton";
  /// Shown instead of the button's text if the price is in coins.
  Handle<EngineObject> Coin;
  Handle<Label> CoinPrice;

  void Describe(Fields& fields) override;
  void SetPurchase(std::shared_ptr<PurchaseLiveOpsPromptAction> purchase);

 protected:
  void OnFrame() override;

 private:
  std::shared_ptr<PurchaseLiveOpsPromptAction> _purchase;
};
