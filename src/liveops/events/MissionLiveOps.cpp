/*
 * Runs a mission with tiered rewards inside an event. GenerateEvent creates the player's record,
 * StartEvent gives it fresh mission progress, and UpdateEvent queues the progress prompt once an
 * uncollected tier is reached. GrantRewards then collects one tier at a time, while
 * GrantEarnedRewards pays all reached tiers at once from the record alone. The extension's methods
 * call RefreshMission before they use the record, so that it holds the event's current mission and
 * tiers. The collected flags, indexed like the tiers, are the state that all of these steps share.
 */
#include "liveops/events/MissionLiveOps.h"

#include "context/KQAnalyticsOptions.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/economy/RewardablesManager.h"
#include "framework/profiles/DescribedValues.h"
#include "framework/values/TimeUtils.h"
#include "guidance/missions/MissionLifecycle.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "liveops/events/LiveOpsManager.h"
#include "liveops/events/LiveOpsMissionService.h"
#include "meta/account/AccountData.h"

namespace {

const Logger logger("LiveOpsMissionService");

/// Returns the content id of the prompt with the mission's progress, or an empty text.
std::string GetMissionProgressPromptID(const LiveOpsEventProfile& event) {
  // Only the default prompt of each entry is examined, and the first match wins.
  for (const auto& [id, prompts] : event.PromptsById) {
    if (std::dynamic_pointer_cast<MissionProgressLiveOpsPrompt>(prompts.Default)) return id;
  }
  return "";
}

}  // namespace

bool MissionLiveOpsData::IsSilenced(const LiveOpsEventProfile& profile) const {
  if (!profile.AllowSilencing) return false;
  // The record also keeps the flags of tiers that a content update has removed.
  const auto mission = profile.GetExtension<MissionLiveOpsExtension>(GetIdentifier());
  // With two current tiers and the flags true, true, false, the event is silenced, since the third
  // flag has no tier. Without the extension, all stored flags must be set.
  const size_t tiers = mission ? mission->Tiers.size() : HasRewardedInProgressTierOrder.size();
  for (size_t tier = 0; tier < tiers; ++tier) {
    if (!HasRewarded(tier)) return false;
  }
  return true;
}

// Ignores the progress, so callers must compare ProgressRequired themselves. The pointer refers to
// an element of Tiers and must not be kept across a change of that list.
const MissionEventTier* MissionLiveOpsData::FindNextTier() const {
  for (size_t tier = 0; tier < Tiers.size(); ++tier) {
    if (!HasRewarded(tier)) return &Tiers[tier];
  }
  return nullptr;
}

int MissionLiveOpsData::GetProgress() const {
  const Objective* objective = EventMissionProgress->GetObjective();
  // The check for empty tiers protects the call of Tiers.back() below. As the lowest tier comes
  // first, the last one has the highest requirement: with tiers at 1, 5 and 10, a completed
  // objective is asked for its progress out of 10.
  const bool isDone = objective && !objective->RequiresProgressCounters() && !Tiers.empty() &&
                      EventMissionProgress->IsObjectiveComplete();
  // Objectives that depend on the map return their stars instead.
  return isDone ? objective->GetProgressForDisplay(Tiers.back().ProgressRequired)
                : EventMissionProgress->GetCurrentProgress();
}

// Takes at most one tier per call, even if the progress already reaches several.
std::vector<RewardGrant> MissionLiveOpsData::TakeNextRewards() {
  const MissionEventTier* tier = FindNextTier();
  if (!tier || tier->ProgressRequired > GetProgress()) return {};
  const size_t index = tier - Tiers.data();
  auto& flags = HasRewardedInProgressTierOrder;
  // The record may have fewer flags than tiers. It is only ever extended, so flags that are
  // already set survive.
  flags.resize(std::max(flags.size(), Tiers.size()));
  flags[index] = true;
  // The key joins the record's id and the tier's index, so each tier has a payment of its own. The
  // flag above stays set even if no rewards come back, which lets the next call move on to the
  // following tier.
  return Services::Need<LiveOpsManager>().RecordPayment(
      fmt::format("{} {}", UniqueId, index),
      tier->Reward ? tier->Reward->Rewards : std::vector<RewardGrant>());
}

void MissionLiveOpsData::GrantEarnedRewards() {
  OrderedMap<std::string, std::vector<RewardGrant>> earnedByPrompt;
  while (const MissionEventTier* tier = FindNextTier()) {
    const std::vector<RewardGrant> rewards = TakeNextRewards();
    // An empty result can mean "not reached" or "already granted". Only in the first case is the
    // next tier still the same, and the loop must end. With tiers at 5, 10 and 20 and a progress
    // of 12, it takes two tiers and stops at the third.
    if (tier == FindNextTier()) break;
    if (rewards.empty()) continue;
    // Rewards that share a prompt are collected in one list, so that GivePrizes is called once per
    // prompt.
    auto& earned = earnedByPrompt[tier->RewardMessagePromptId];
    earned.insert(earned.end(), rewards.begin(), rewards.end());
  }
  const LiveOpsEventIdentifier id = GetIdentifier();
  for (const auto& [prompt, rewards] : earnedByPrompt) {
    Services::Need<LiveOpsManager>().GivePrizes({id.EventId, prompt, id.VariantId}, rewards);
  }
}

void MissionLiveOpsData::Merge(const LiveOpsEventData& local, const LiveOpsEventData& cache,
                               const LiveOpsEventData& remote) {
  LiveOpsEventData::Merge(local, cache, remote);
  const auto* localMission = dynamic_cast<const MissionLiveOpsData*>(&local);
  const auto* remoteMission = dynamic_cast<const MissionLiveOpsData*>(&remote);
  if (!localMission || !remoteMission) return;
  const auto* cachedMission = dynamic_cast<const MissionLiveOpsData*>(&cache);
  const MissionLiveOpsData none;
  // Without a cached mission, an empty record takes its place: no flags, no tiers.
  if (!cachedMission) cachedMission = &none;
  for (size_t tier = 0; tier < HasRewardedInProgressTierOrder.size(); ++tier) {
    // A tier collected on any side stays collected. If local has only the first and remote only
    // the second, both are set afterwards, and neither is offered again.
    HasRewardedInProgressTierOrder[tier] = localMission->HasRewarded(tier) ||
                                           cachedMission->HasRewarded(tier) ||
                                           remoteMission->HasRewarded(tier);
  }
  EventMissionProgress->Merge(*localMission->EventMissionProgress, *cachedMission->EventMissionProgress,
                              *remoteMission->EventMissionProgress);
  const auto isSame = [](const MissionEventTier& one, const MissionEventTier& other) {
    return DescribedValues::AreEqual(one, other);
  };
  // The local tiers win only if they have changed since the cached state.
  if (!std::ranges::equal(localMission->Tiers, cachedMission->Tiers, isSame)) Tiers = localMission->Tiers;
}

bool MissionLiveOpsData::HasSameValues(const MissionLiveOpsData& other) const {
  return UniqueId == other.UniqueId && Key == other.Key && PersonalStartTime == other.PersonalStartTime &&
         OverrideEndTime == other.OverrideEndTime &&
         HasRewardedInProgressTierOrder == other.HasRewardedInProgressTierOrder &&
         EventMissionProgress->IsEqual(other.EventMissionProgress.get());
}

void MissionLiveOpsData::Describe(Fields& fields) {
  LiveOpsEventData::Describe(fields);
  fields("EventMissionProgress", EventMissionProgress);
  fields("HasRewardedInProgressTierOrder", HasRewardedInProgressTierOrder);
  fields("Tiers", Tiers);
  // Reading may leave a null here, but GetProgress and Merge use the progress without a check.
  if (!EventMissionProgress) EventMissionProgress = std::make_shared<MissionProgress>();
}

void MissionEventTier::Describe(Fields& fields) {
  fields("ProgressRequired", ProgressRequired);
  fields("Reward", Reward);
  fields("RewardMessagePromptId", RewardMessagePromptId);
}

bool MissionLiveOpsExtension::IsExtensionValid() const {
  const auto isValid = [](const MissionEventTier& tier) {
    // A requirement of 0 would count as reached before the player has done anything.
    return tier.ProgressRequired > 0 && tier.Reward && !tier.RewardMessagePromptId.empty();
  };
  return HasValidMission() && !Tiers.empty() && std::all_of(Tiers.begin(), Tiers.end(), isValid);
}

bool MissionLiveOpsExtension::GenerateEvent(const std::string& key, LiveOpsEventTracker& tracker) {
  if (!HasValidMission()) return false;
  // The new record has no tiers or flags yet. They arrive with the first RefreshMission.
  tracker.Data = std::make_shared<MissionLiveOpsData>();
  tracker.Data->Key = key;
  tracker.Data->PersonalStartTime = TimeUtils::GetTimeNowInMilliseconds();
  return true;
}

void MissionLiveOpsExtension::StartEvent(LiveOpsEventTracker& tracker) {
  if (MissionLiveOpsData* data = RefreshMission(tracker))
    data->EventMissionProgress = Services::Need<MissionLifecycle>().BuildMissionProgress(EventMission, true);
}

// Although const, this changes the record that the tracker points to. Three flags and two tiers
// leave three flags.
MissionLiveOpsData* MissionLiveOpsExtension::RefreshMission(const LiveOpsEventTracker& tracker) const {
  auto* data = dynamic_cast<MissionLiveOpsData*>(tracker.Data.get());
  if (!data) return nullptr;
  data->EventMissionProgress->AttachMission(EventMission);
  // This may invalidate pointers from FindNextTier, so refresh first and search afterwards.
  data->Tiers = Tiers;
  auto& flags = data->HasRewardedInProgressTierOrder;
  flags.resize(std::max(flags.size(), Tiers.size()));
  return data;
}

void MissionLiveOpsExtension::UpdateEvent(LiveOpsEventTracker& tracker) {
  const MissionLiveOpsData* data = RefreshMission(tracker);
  if (!data) return;
  // Records the completion, because a condition such as "level 3 is selected" may no longer be met when the
  // player takes the reward.
  const Objective* objective = data->EventMissionProgress->GetObjective();
  if (objective && !objective->RequiresProgressCounters())
    Services::Need<MissionLifecycle>().CheckIfMissionIsDone(*data->EventMissionProgress);
  // Nothing is lost by returning here: no tier has been marked, so a later update finds it again.
  if (Services::Need<LiveOpsMissionService>().ShouldBlockMissionRewarding) return;
  const int progress = data->GetProgress();
  for (size_t tier = 0; tier < Tiers.size(); ++tier) {
    // With tiers at 5 and 10, a progress of 7 and the first tier collected, neither qualifies and
    // nothing is queued.
    if (Tiers[tier].ProgressRequired > progress || data->HasRewarded(tier)) continue;
    const std::string prompt = GetMissionProgressPromptID(*tracker.Profile);
    if (prompt.empty()) {
      return logger.Error("No Mission Progress Prompt found to update Live Ops Mission Progress");
    }
    const LiveOpsEventIdentifier message(tracker.Id.EventId, prompt, tracker.Id.VariantId);
    // If the event ends first, the message must not start it again.
    Services::Need<LiveOpsManager>().Queue({message.Key, "", data->UniqueId});
    // One message is enough for several reached tiers, since they share the progress prompt.
    return;
  }
}

void MissionLiveOpsExtension::EndEvent(LiveOpsEventTracker& tracker) {
  // Brings the record's copy of the tiers up to date, because GrantEarnedRewards reads only that
  // copy.
  RefreshMission(tracker);
}

// Uses the same search as TakeNextRewards, so the rewards shown are those of the tier that is
// collected next. Marks nothing.
std::vector<RewardGrant> MissionLiveOpsExtension::GetRewards(const LiveOpsEventTracker& tracker) const {
  const MissionLiveOpsData* data = RefreshMission(tracker);
  const MissionEventTier* tier = data ? data->FindNextTier() : nullptr;
  return tier && tier->Reward ? tier->Reward->Rewards : std::vector<RewardGrant>();
}

std::vector<RewardGrant> MissionLiveOpsExtension::GrantRewards(const LiveOpsEventTracker& tracker) {
  MissionLiveOpsData* data = RefreshMission(tracker);
  if (!data) return {};
  std::vector<RewardGrant> rewards = data->TakeNextRewards();
  // Must follow TakeNextRewards: the flag of the last tier is what can silence the event.
  if (LiveOpsManager::IsSilenced(tracker)) Services::Need<LiveOpsManager>().DidSilenceEvent();
  return rewards;
}

void MissionLiveOpsExtension::Describe(Fields& fields) {
  LiveOpsExtension::Describe(fields);
  fields("EventMission", EventMission);
  fields("Tiers", Tiers);
}

float MissionProgressLiveOpsPrompt::GetRewardScale(size_t tier, size_t tiers) const {
  // Fewer than two tiers would make the divisor below zero.
  if (!ScaleTieredMissionRewardsOnProgressBar || tiers < 2) return 1;
  // Grows evenly from 1 to 1.5: three tiers get 1, 1.25 and 1.5.
  return 1 + 0.5f * static_cast<float>(tier) / static_cast<float>(tiers - 1);
}

void MissionProgressLiveOpsPrompt::Describe(Fields& fields) {
  ArtworkLiveOpsPrompt::Describe(fields);
  fields("ScaleTieredMissionRewardsOnProgressBar", ScaleTieredMissionRewardsOnProgressBar);
}
