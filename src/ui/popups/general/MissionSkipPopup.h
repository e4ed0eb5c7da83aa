#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"

/// Offers to skip a mission for coins. The caller's action must charge the price and skip the mission.
class MissionSkipPopup : public Popup {
 public:
  static constexpr const char* ClassName = "MissionSkipPopup";
  Handle<Label> DisplayName, Description, CostInCoinsLabel;
  Handle<Button> BuyButton;

  void Describe(Fields& fields) override;
  void Populate(float price, Action onPurchaseSuccessCompletion);
  void OnStart() override;
  void PurchasedSkip();

 private:
  Action _onPurchaseSuccessCompletion;
};
