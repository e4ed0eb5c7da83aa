#pragma once

#include "presentation/popups/DeliveryTaskReward.h"
#include "presentation/popups/Popup.h"
#include "ui/rewards/RewardableItemGroupView.h"

/// Shows the rewards of a delivery task. Closing the popup in any way grants them, unless they were already
/// received.
class DeliveryTaskRewardPopup : public Popup {
 public:
  static constexpr const char* ClassName = "DeliveryTaskRewardPopup";
  Handle<RewardableItemGroupView> Rewards;
  Handle<Button> ClaimButton;
  Handle<Label> ThanksLabel;
  /// Replaces the picture if the delivery has a character.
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
