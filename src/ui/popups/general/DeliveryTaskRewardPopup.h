#pragma once

#include "presentation/popups/DeliveryTaskReward.h"
#include "presentation/popups/Popup.h"
#include "ui/rewards/RewardableItemGroupView.h"

/// What a finished delivery brings. The player gets it however the popup is left.
class DeliveryTaskRewardPopup : public Popup {
 public:
  static constexpr const char* ClassName = "DeliveryTaskRewardPopup";
  Handle<RewardableItemGroupView> Rewards;
  Handle<Button> ClaimButton;
  Handle<Label> ThanksLabel;
  /// In place of the picture, for a delivery with a character.
  Handle<StaticSpineCharacter> Character;
  Handle<EngineObject> Picture;

  void Describe(Fields& fields) override;
  void Populate(DeliveryTaskReward reward, Action onClaimAction);
  void OnStart() override;
  void Back() override { Claim(); }
  void Claim();

 private:
  DeliveryTaskReward _reward;
  Action _onClaimAction;
};
