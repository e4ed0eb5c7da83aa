#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "sdk/billing/BillingPlugin.h"

/// The test shop's own window, over everything that the game shows.
class BillingWindow : public Component {
 public:
  static constexpr const char* ClassName = "BillingWindow";
  using Answer = BillingPlugin::Answer;

  Handle<Label> Product, Price;
  Handle<Button> PayButton, CancelButton, PendingButton, FailButton;

  void Describe(Fields& fields) override;
  /// The action comes once.
  void Ask(const BillingSkuInfo& product, std::function<void(Answer)> onAnswer);

 protected:
  void OnFirstFrame() override;

 private:
  void Close(Answer answer);
  std::function<void(Answer)> _onAnswer;
  Subscription _backKey;
};
