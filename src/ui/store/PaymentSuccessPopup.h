#pragma once

#include "framework/economy/RewardGrant.h"
#include "ui/popups/general/SimpleInfoPopup.h"

/// Confirms a purchase. The new coins are added to the visible balance when the popup closes.
class PaymentSuccessPopup : public SimpleInfoPopup {
 public:
  static constexpr const char* ClassName = "PaymentSuccessPopup";
  Handle<Label> Description;
  /// Seconds after the popup has closed.
  float DelayBeforeCoinIncreaseEffect = 0.3f;

  void Describe(Fields& fields) override;
  void Populate(const std::vector<RewardGrant>& rewards);
  void DidClose() override;
  /// Updates the balance views, which would otherwise keep the old amount.
  void WillDestroy() override;

 private:
  void ShowNewCoins();
  bool _hasShownCoins = false;
};
