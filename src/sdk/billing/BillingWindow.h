#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "sdk/billing/BillingPlugin.h"

/// The test shop's window, on top of the whole game.
class BillingWindow : public Component {
 public:
  static constexpr const char* ClassName = "BillingWindow";
  using Answer = BillingPlugin::Answer;

  Handle<Label> Product, Price;
  Handle<Button> PayButton, CancelButton, PendingButton, FailButton;

  void Describe(Fields& fields) override;
  /// onAnswer is called once.
  void Ask(const BillingSkuInfo& product, std::function<void(Answer)> onAnswer);

 protected:
  void OnFirstFrame() override;

 private:
  void Close(Answer answer);
  std::function<void(Answer)> _onAnswer;
  Subscription _backKey;
};
