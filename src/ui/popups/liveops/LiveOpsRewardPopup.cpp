/*
 * Lists the rewards that the event's extension reports and offers a claim button, whose action
 * carries that extension. Populate fails if there are no rewards.
 */
#include "ui/popups/liveops/LiveOpsRewardPopup.h"

#include "engine/resources/ObjectLink.h"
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
  const auto source = tracker.Profile->GetExtension<IRewardableMessageExtension>(tracker.Id);
  const auto rewards = source ? source->GetRewards(tracker) : std::vector<RewardGrant>();
  if (rewards.empty()) return false;
  if (Description) Description->Object().SetActive(!Description->Text.empty());
  const auto claim = std::make_shared<RewardLiveOpsPromptAction>();
  claim->RewardExtension = source;
  OnAnswer(Claim->Btn, [this, claim] { DoAction(claim); });
  Rewards->Populate(rewards, true, false);
  // Hidden after the base class may have shown it, since claiming is the only way out.
  if (CloseButton) CloseButton->Object().SetActive(false);
  // The popup must survive the end of the event or a spent prompt; otherwise OnFrame would close
  // it before the player has claimed.
  AllowInvalidationToAutoDimissPopup = false;
  return true;
}
