#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"

class PurchaseLiveOpsPromptAction;

/// A button of an event's message.
class LiveOpsButton : public Component {
 public:
  static constexpr const char* ClassName = "LiveOpsButton";
  Handle<Button> Btn;
  Handle<Label> Lbl;

  void Describe(Fields& fields) override;
  virtual void SetText(const std::string& text);
};

/// One that buys, with the price as the store knows it now.
class LiveOpsPurchaseButton : public LiveOpsButton {
 public:
  static constexpr const char* ClassName = "LiveOpsPurchaseButton";
  /// Seen for a price in coins, in place of the button's text.
  Handle<EngineObject> Coin;
  Handle<Label> CoinPrice;

  void Describe(Fields& fields) override;
  void SetPurchase(std::shared_ptr<PurchaseLiveOpsPromptAction> purchase);

 protected:
  void OnFrame() override;

 private:
  std::shared_ptr<PurchaseLiveOpsPromptAction> _purchase;
};
