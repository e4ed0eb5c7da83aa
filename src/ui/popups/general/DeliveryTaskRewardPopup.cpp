#include "ui/popups/general/DeliveryTaskRewardPopup.h"

#include "engine/resources/ObjectLink.h"
#include "framework/economy/RewardablesManager.h"
#include "presentation/popups/KQPopupAccessor.h"

void DeliveryTaskRewardPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("Rewards", Rewards, FieldRule::Required);
  fields("ClaimButton", ClaimButton, FieldRule::Required);
}

void DeliveryTaskRewardPopup::Populate(std::vector<RewardGrant> rewards, Action onClaimAction) {
  _rewards = std::move(rewards);
  _onClaimAction = std::move(onClaimAction);
  Rewards->Populate(_rewards, true, false);
}

void DeliveryTaskRewardPopup::OnStart() {
  OnAnswer(ClaimButton, [this] { Claim(); });
}

void DeliveryTaskRewardPopup::Claim() {
  Close();
  if (auto* manager = RewardablesManager::GetInstance()) {
    manager->RewardAll(std::exchange(_rewards, {}), "Delivery", std::exchange(_onClaimAction, nullptr));
  }
}

DeliveryTaskRewardPopup* KQPopupAccessor::OpenDeliveryTaskRewardPopup(std::vector<RewardGrant> rewards,
                                                                      Action onClaimAction) {
  return Open<DeliveryTaskRewardPopup>("DeliveryTaskRewardPopup", &DeliveryTaskRewardPopup::Populate,
                                       std::move(rewards), std::move(onClaimAction));
}
