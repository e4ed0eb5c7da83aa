#include "ui/popups/liveops/LiveOpsRewardPopup.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "liveops/events/LiveOpsManager.h"
#include "liveops/events/RewardLiveOps.h"
#include "ui/popups/liveops/LiveOpsButton.h"

void LiveOpsRewardPopup::Describe(Fields& fields) {
  LiveOpsArtworkPopup::Describe(fields);
  fields("Claim", Claim, FieldRule::Required);
  fields("Rewards", Rewards, FieldRule::Required);
}

bool LiveOpsRewardPopup::Populate(const LiveOpsEventTracker& tracker,
                                  const std::shared_ptr<LiveOpsPrompt>& prompt) {
  if (!dynamic_cast<RewardLiveOpsPrompt*>(prompt.get()) || !LiveOpsArtworkPopup::Populate(tracker, prompt)) {
    return false;
  }
  _source = tracker.Profile->GetExtension<IRewardableMessageExtension>(tracker.Id);
  if (_source) _rewards = _source->GetRewards(tracker);
  if (_rewards.empty()) return false;
  if (Description) Description->Object().SetActive(!Description->Text.empty());
  const auto claim = std::make_shared<RewardLiveOpsPromptAction>();
  claim->RewardExtension = _source;
  OnAnswer(Claim->Btn, [this, claim] {
    _isOffered = false;
    DoAction(claim);
  });
  Rewards->Populate(_rewards, true, false);
  if (CloseButton) CloseButton->Object().SetActive(false);
  AllowInvalidationToAutoDimissPopup = false;
  _isOffered = true;
  return true;
}

// In a mission, the next rewards are then those of another tier.
bool LiveOpsRewardPopup::IsTakenElsewhere() const {
  const auto isSame = [](const RewardGrant& one, const RewardGrant& other) {
    return one.Id == other.Id && one.Amount == other.Amount;
  };
  return _source && !std::ranges::equal(_source->GetRewards(GetTracker()), _rewards, isSame);
}

void LiveOpsRewardPopup::OnDestroy() {
  if (_isOffered) Services::Need<LiveOpsManager>().OfferRewardsAgain(Id());
}
