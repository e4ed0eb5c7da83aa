/*
 * Updates the remaining time of an unlimited booster every frame, if the template has a label for
 * it.
 */
#include "ui/popups/gates/ShopLockedPopup.h"

#include "context/KQTimeUtils.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/rewards/TimedRewardId.h"

void ShopLockedPopup::Describe(Fields& fields) {
  SimpleInfoPopup::Describe(fields);
  fields("TimerLabel", TimerLabel);
}

void ShopLockedPopup::OnFrame() {
  if (!TimerLabel) return;
  auto& rewards = Services::Need<PlayerManager>().TimedRewardInventoryModule;
  const std::vector<TimedReward> running = rewards.GetActiveUnlimitedBoosters();
  // With several boosters running, the first in the list counts. With none, the label shows a time
  // of zero.
  TimerLabel->Text = running.empty() ? KQTimeUtils::GetShortFormat(0)
                                     : rewards.TimeLeftForActiveReward(running.front().RewardId);
}
