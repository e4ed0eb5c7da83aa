/*
 * Shows the tiers of an event's mission as markers along a progress bar and presents reached
 * rewards one at a time. Populate checks the data and builds the markers. Each OnEnable then looks
 * for the first reached tier that is not yet rewarded and starts ShowReward for it, which ends by
 * opening the reward's own message. If there is none, the bar just shows the current progress.
 * Meanwhile a flag in LiveOpsMissionService holds back mission rewarding, and it must be cleared
 * again whichever way the popup goes away.
 */
#include "ui/popups/liveops/LiveOpsMissionProgressPopup.h"

#include "context/DeviceInfo.h"
#include "engine/core/Engine.h"
#include "engine/core/Transform.h"
#include "engine/resources/ObjectLink.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/values/NormalNumberFormatter.h"
#include "guidance/missions/MissionLifecycle.h"
#include "liveops/events/LiveOpsManager.h"
#include "liveops/events/LiveOpsMissionService.h"
#include "liveops/events/MissionLiveOps.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "ui/rewards/AchievableRewardAnimatedView.h"

namespace {

const Logger logger("LiveOpsMissionProgressPopup");

// BuildTiers relies on this: it reads each tier's Reward without a check and divides by the last
// tier's ProgressRequired.
bool AreTiersComplete(const std::vector<MissionEventTier>& tiers) {
  const auto isComplete = [](const MissionEventTier& tier) {
    return tier.Reward && !tier.Reward->Rewards.empty();
  };
  return !tiers.empty() && tiers.back().ProgressRequired >= 1 &&
         std::all_of(tiers.begin(), tiers.end(), isComplete);
}

/// Returns the position of this progress on the bar, from 0 to 1.
float ShareOf(int progress, int required) {
  // For example, 30 of 120 gives 0.25, and 150 of 120 is clamped to 1. A requirement below 1 gives
  // 0 instead of a division by zero.
  return required < 1 ? 0 : std::clamp(static_cast<float>(progress) / static_cast<float>(required), 0.f, 1.f);
}

}  // namespace

void LiveOpsMissionProgressPopup::Describe(Fields& fields) {
  LiveOpsArtworkPopup::Describe(fields);
  fields("ExampleTier", ExampleTier, FieldRule::Required);
  fields("TimeBeforeProgBarAnimStarts", TimeBeforeProgBarAnimStarts);
  fields("TotalTimeProgBarAnim", TotalTimeProgBarAnim);
  fields("RewardPulseAnimTime", RewardPulseAnimTime);
  fields("ProgressBarAnimationCurve", ProgressBarAnimationCurve);
  fields("ProgressBar", ProgressBar, FieldRule::Required);
  fields("RewardsContainer", RewardsContainer, FieldRule::Required);
  fields("DebugButton", DebugButton);
}

bool LiveOpsMissionProgressPopup::Populate(const LiveOpsEventTracker& tracker,
                                           const std::shared_ptr<LiveOpsPrompt>& prompt) {
  const auto progressPrompt = std::dynamic_pointer_cast<MissionProgressLiveOpsPrompt>(prompt);
  if (!progressPrompt || !LiveOpsArtworkPopup::Populate(tracker, prompt)) return false;
  const auto mission = tracker.Profile->GetExtension<MissionLiveOpsExtension>(tracker.Id);
  const auto data = std::dynamic_pointer_cast<MissionLiveOpsData>(tracker.Data);
  if (!mission || !data || !AreTiersComplete(mission->Tiers)) return false;
  // Without any other button the close button is shown even if the prompt has no XButton, so that
  // the player can leave. ShowButtons applies this later and replaces what the base class has set.
  _shouldDisplayCloseButton = progressPrompt->XButton || progressPrompt->Buttons.empty();
  OnTap(DebugButton, [this] { ReachNextTier(); });
  logger.Debug("Current Progress is {0}", data->GetProgress());
  BuildTiers(mission->Tiers, *progressPrompt);
  // Otherwise the event would open this popup again for the reached reward.
  SetBlocking(true);
  // Until this is set, OnEnable does nothing, since there are no markers or event data to work
  // with.
  _didPopulate = true;
  return true;
}

void LiveOpsMissionProgressPopup::BuildTiers(const std::vector<MissionEventTier>& tiers,
                                             const MissionProgressLiveOpsPrompt& prompt) {
  const float width = RewardsContainer->GetRect()->LocalRect().Size().X;
  for (size_t i = 0; i < tiers.size(); ++i) {
    EngineObject& made = HelperEngine::MakeFromPrefab(*ExampleTier, RewardsContainer.Get(), true);
    auto* marker = made.GetComponent<AchievableRewardAnimatedView>();
    // Added even if null, so that an index in _markers is also the index of its tier.
    _markers.emplace_back(marker);
    if (!marker) continue;
    if (marker->AmountLbl) {
      marker->AmountLbl->Text = SpaceNumberFormatter::DisplayInt(tiers[i].ProgressRequired, "n0");
    }
    if (marker->Rewards) {
      marker->Rewards->Populate(tiers[i].Reward->Rewards, true, true);
      if (marker->Rewards->ContainerToScale) {
        const float scale = prompt.GetRewardScale(i, tiers.size());
        marker->Rewards->ContainerToScale->GetTransform().SetLocalScale({scale, scale, scale});
      }
    }
    Vec2 place = made.GetRect()->AnchoredPosition();
    // The last tier is at the full width. With tiers at 10, 30 and 60 and a width of 600, the
    // markers are placed at 100, 300 and 600.
    place.X = width * ShareOf(tiers[i].ProgressRequired, tiers.back().ProgressRequired);
    made.GetRect()->SetAnchoredPosition(place);
  }
}

// Hiding the buttons also disables the back key, because AllowsBackKey reads _areButtonsShown. The
// close and debug buttons have conditions of their own and may stay hidden when the others return.
void LiveOpsMissionProgressPopup::ShowButtons(bool areShown) {
  _areButtonsShown = areShown;
  if (ButtonContainer) ButtonContainer->SetActive(areShown);
  if (CloseButton) CloseButton->Object().SetActive(areShown && _shouldDisplayCloseButton);
  if (DebugButton) DebugButton->Object().SetActive(areShown && DeviceInfo::ShowDebug());
}

// Presents at most one reward per call; further ones wait until the popup is enabled again. With
// tiers at 10, 30 and 60, a progress of 35 and only the first tier rewarded, the bar runs from
// 10/60 to 30/60 for the second tier. Once that is rewarded too, the loop finds nothing and the
// bar stands at 35/60.
void LiveOpsMissionProgressPopup::OnEnable() {
  if (!_didPopulate) return;
  ShowButtons(true);
  const LiveOpsEventTracker now = GetTracker();
  const auto data = std::dynamic_pointer_cast<MissionLiveOpsData>(now.Data);
  const auto mission = now.Profile->GetExtension<MissionLiveOpsExtension>(now.Id);
  if (!data || !mission) return logger.Debug("Tracker was Null");
  const auto& tiers = mission->Tiers;
  const int progress = data->GetProgress();
  const int required = tiers.back().ProgressRequired;
  int reached = 0;
  // The tiers are read anew here while the markers date from Populate, so the shorter list sets
  // the limit.
  for (size_t i = 0; i < std::min(tiers.size(), _markers.size()); ++i) {
    if (data->HasRewarded(i)) {
      if (_markers[i]) _markers[i]->SetToRewardIdleAnimation();
    } else if (tiers[i].ProgressRequired <= progress && !tiers[i].RewardMessagePromptId.empty()) {
      SetBlocking(true);
      ShowButtons(false);
      logger.Debug("Animating the Progress Bar from {0} to {1}", reached, tiers[i].ProgressRequired);
      StartRoutine(ShowReward(i, ShareOf(reached, required), ShareOf(tiers[i].ProgressRequired, required),
                              tiers[i].RewardMessagePromptId));
      return;
    }
    // Tiers without a reward message are passed over too, and the next animation starts from their
    // position.
    reached = tiers[i].ProgressRequired;
  }
  logger.Debug("NO REWARD to Show");
  SetBlocking(false);
  ProgressBar->FillAmount = ShareOf(progress, required);
}

// The prompt's id is taken by value, because the routine continues over many frames and a
// reference into the tiers might not last that long.
Routine LiveOpsMissionProgressPopup::ShowReward(size_t tier, float from, float to, std::string promptId) {
  logger.Debug("Will show a reward for Tier {0}", tier);
  ProgressBar->FillAmount = from;
  co_await Seconds(TimeBeforeProgBarAnimStarts);
  BaseAudioManager::PlayAudio(AudioConstants::SFX_LIVEOPS_PROGRESSBAR_UP, "", static_cast<int>(tier));
  const double start = GetEngine().Time().Now;
  for (float share = 0; share < 1;) {
    const float passed = static_cast<float>(GetEngine().Time().Now - start);
    // A duration of zero or less finishes in a single pass and avoids the division.
    share = TotalTimeProgBarAnim > 0 ? std::min(1.f, passed / TotalTimeProgBarAnim) : 1;
    ProgressBar->FillAmount = from + (to - from) * ProgressBarAnimationCurve.Evaluate(share);
    co_await NextFrame();
  }
  // Sets the exact value, since the curve may end slightly off.
  ProgressBar->FillAmount = to;
  BaseAudioManager::PlayAudio(AudioConstants::SFX_LIVEOPS_REWARD_PULSE, "", static_cast<int>(tier));
  if (_markers[tier]) _markers[tier]->PlayActivateReward();
  co_await Seconds(RewardPulseAnimTime);
  const LiveOpsEventIdentifier message(Id().EventId, promptId, Id().VariantId);
  // The message belongs to the same event and variant and differs only in its key. If it can't be
  // shown, the buttons come back, as the player would otherwise be stuck in this popup.
  if (!Services::Need<LiveOpsManager>().ShowActiveEventMessage(message)) ShowButtons(true);
}

void LiveOpsMissionProgressPopup::SetBlocking(bool isBlocking) {
  _isBlocking = isBlocking;
  Services::Need<LiveOpsMissionService>().ShouldBlockMissionRewarding = isBlocking;
}

void LiveOpsMissionProgressPopup::Close() {
  LiveOpsArtworkPopup::Close();
  SetBlocking(false);
}

void LiveOpsMissionProgressPopup::OnDestroy() {
  // Covers a popup that is destroyed without Close. The flag in the service is shared, so it is
  // left alone if this popup isn't blocking.
  if (_isBlocking) SetBlocking(false);
}

// Closes the popup, advances the mission just far enough and opens the same message again. With
// tiers at 10, 30 and 60 and a progress of 35, the amount is 25. If every tier is reached, the
// amount is the mission's whole required progress.
void LiveOpsMissionProgressPopup::ReachNextTier() {
  const LiveOpsEventTracker now = GetTracker();
  const auto data = std::dynamic_pointer_cast<MissionLiveOpsData>(now.Data);
  const auto mission = now.Profile->GetExtension<MissionLiveOpsExtension>(now.Id);
  if (!data || !mission) return;
  const int progress = data->EventMissionProgress->GetCurrentProgress();
  int amount = data->EventMissionProgress->GetRequiredProgress();
  for (const MissionEventTier& tier : mission->Tiers) {
    if (tier.ProgressRequired <= progress) continue;
    amount = tier.ProgressRequired - progress;
    break;
  }
  // Closing first lifts the blocking before the objective advances.
  Close();
  PopupController* layer = KQPopupAccessor::Instance();
  if (!layer) return;
  layer->Delay(
      [id = now.Id, mission = data->EventMissionProgress->UniqueId(), amount] {
        Services::Need<MissionLifecycle>().AdvanceObjective(mission, amount, true);
        Services::Need<LiveOpsManager>().ShowActiveEventMessage(id);
      },
      2);
}
