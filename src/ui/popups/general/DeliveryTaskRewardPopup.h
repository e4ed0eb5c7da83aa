#pragma once

#include "presentation/popups/Popup.h"
#include "ui/rewards/RewardableItemGroupView.h"

/// What a finished delivery brings. The player gets it however the popup is left.
class DeliveryTaskRewardPopup : public Popup {
 public:
  static constexpr const char* ClassName = "DeliveryTaskRewardPopup";
  Handle<RewardableItemGroupView> Rewards;
  Handle<Button> ClaimButton;

  void Describe(Fields& fields) override;
  void Populate(std::vector<RewardGrant> rewards, Action onClaimAction);
  void OnStart() override;
  void Back() override { Claim(); }
  void Claim();

 private:
  std::vector<RewardGrant> _rewards;
  Action _onClaimAction;
};
