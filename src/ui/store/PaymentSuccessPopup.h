#pragma once

#include "framework/economy/RewardGrant.h"
#include "ui/popups/general/SimpleInfoPopup.h"

/// Thanks for a purchase. The new coins fly in when the player has read it.
class PaymentSuccessPopup : public SimpleInfoPopup {
 public:
  static constexpr const char* ClassName = "PaymentSuccessPopup";
  Handle<Label> Description;
  /// Seconds from the popup's end.
  float DelayBeforeCoinIncreaseEffect = 0.3f;

  void Describe(Fields& fields) override;
  void Populate(const std::vector<RewardGrant>& rewards);
  void DidClose() override;
  /// The balances must not keep the old amount.
  void WillDestroy() override;

 private:
  void ShowNewCoins();
  bool _hasShownCoins = false;
};
