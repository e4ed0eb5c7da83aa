/*
 * Presents the rewards of a delivery and hands them out when the player claims or goes back.
 * Populate stores the reward and fills the view from it. Claim closes the popup, takes the stored
 * state out of the members and passes the rewards to the rewards manager, or only runs the
 * completion action if granting is refused.
 */
#include "ui/popups/general/DeliveryTaskRewardPopup.h"

#include "context/KQAnalyticsOptions.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/economy/RewardablesManager.h"
#include "framework/localization/LocalizationManager.h"
#include "presentation/popups/MissionPopups.h"

void DeliveryTaskRewardPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("Rewards", Rewards, FieldRule::Required);
  fields("ClaimButton", ClaimButton, FieldRule::Required);
  fields("ThanksLabel", ThanksLabel, FieldRule::Required);
  fields("Character", Character, FieldRule::Required);
  fields("Picture", Picture, FieldRule::Required);
}

void DeliveryTaskRewardPopup::Populate(DeliveryTaskReward reward, Action onClaimAction) {
  _reward = std::move(reward);
  _onClaimAction = std::move(onClaimAction);
  Rewards->Populate(_reward.Rewards, true, false);
  // A delivery's own text is shown as it stands. Only the general message is looked up by key.
  ThanksLabel->Text = _reward.Thanks.empty()
                          ? LocalizationManager::Instance->Localize("DELIVERY_REWARD_MESSAGE")
                          : _reward.Thanks;
  // The character and the picture exclude each other, so both are switched here from one flag.
  const bool hasCharacter = _reward.Character.has_value();
  Picture->SetActive(!hasCharacter);
  Character->Object().SetActive(hasCharacter);
  if (hasCharacter) Character->InitializeWithDisplayData(*_reward.Character);
}

void DeliveryTaskRewardPopup::OnStart() {
  OnAnswer(ClaimButton, [this] { Claim(); });
}

void DeliveryTaskRewardPopup::Claim() {
  Close();
  // The reward and the action move into locals, so a second Claim finds an empty reward and no
  // action. The locals also stay unchanged if a callback refills this popup.
  const DeliveryTaskReward reward = std::exchange(_reward, {});
  const Action onDone = std::exchange(_onClaimAction, nullptr);
  // Without a MayGrant function, granting is allowed. It is asked at the time of the claim,
  // because the answer may have changed while the popup was open. A refusal still runs onDone, so
  // the caller can continue.
  if (reward.MayGrant && !reward.MayGrant()) return SafeInvoke(onDone);
  Services::Need<RewardablesManager>().RewardAll(reward.Rewards, CollectionSourceOptions::DeliveryTask,
                                                 onDone);
}

DeliveryTaskRewardPopup* MissionPopups::OpenDeliveryTaskRewardPopup(DeliveryTaskReward reward,
                                                                    Action onClaimAction) {
  return Open<DeliveryTaskRewardPopup>("DeliveryTaskRewardPopup", &DeliveryTaskRewardPopup::Populate,
                                       std::move(reward), std::move(onClaimAction));
}
