#include "liveops/events/MissionLiveOps.h"

#include "context/KQAnalyticsOptions.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/economy/RewardablesManager.h"
#include "framework/values/TimeUtils.h"
#include "guidance/missions/MissionLifecycle.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "liveops/events/LiveOpsManager.h"
#include "liveops/events/LiveOpsMissionService.h"
#include "meta/account/AccountData.h"

namespace {

const Logger logger("LiveOpsMissionService");

MissionLiveOpsData* MissionDataOf(const LiveOpsEventTracker& tracker) {
  return dynamic_cast<MissionLiveOpsData*>(tracker.Data.get());
}

/// Returns the content id of the prompt with the mission's progress, or an empty text.
std::string GetMissionProgressPromptID(const LiveOpsEventProfile& event) {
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
  const size_t tiers = mission ? mission->Tiers.size() : HasRewardedInProgressTierOrder.size();
  for (size_t tier = 0; tier < tiers; ++tier) {
    if (!HasRewarded(tier)) return false;
  }
  return true;
}

void MissionLiveOpsData::Merge(const LiveOpsEventData& local, const LiveOpsEventData& cache,
                               const LiveOpsEventData& remote) {
  LiveOpsEventData::Merge(local, cache, remote);
  const auto* localMission = dynamic_cast<const MissionLiveOpsData*>(&local);
  const auto* remoteMission = dynamic_cast<const MissionLiveOpsData*>(&remote);
  if (!localMission || !remoteMission) return;
  const auto* cachedMission = dynamic_cast<const MissionLiveOpsData*>(&cache);
  const MissionLiveOpsData none;
  if (!cachedMission) cachedMission = &none;
  for (size_t tier = 0; tier < HasRewardedInProgressTierOrder.size(); ++tier) {
    HasRewardedInProgressTierOrder[tier] = localMission->HasRewarded(tier) ||
                                           cachedMission->HasRewarded(tier) ||
                                           remoteMission->HasRewarded(tier);
  }
  EventMissionProgress->Merge(*localMission->EventMissionProgress, *cachedMission->EventMissionProgress,
                              *remoteMission->EventMissionProgress);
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
  if (!EventMissionProgress) EventMissionProgress = std::make_shared<MissionProgress>();
}

void MissionEventTier::Describe(Fields& fields) {
  fields("ProgressRequired", ProgressRequired);
  fields("Reward", Reward);
  fields("RewardMessagePromptId", RewardMessagePromptId);
}

bool MissionLiveOpsExtension::IsExtensionValid() const {
  const auto isValid = [](const MissionEventTier& tier) {
    return tier.ProgressRequired > 0 && tier.Reward && !tier.RewardMessagePromptId.empty();
  };
  return HasValidMission() && !Tiers.empty() && std::all_of(Tiers.begin(), Tiers.end(), isValid);
}

bool MissionLiveOpsExtension::GenerateEvent(const std::string& key, LiveOpsEventTracker& tracker) {
  if (!HasValidMission()) return false;
  tracker.Data = std::make_shared<MissionLiveOpsData>();
  tracker.Data->Key = key;
  tracker.Data->PersonalStartTime = TimeUtils::GetTimeNowInMilliseconds();
  return true;
}

void MissionLiveOpsExtension::StartEvent(LiveOpsEventTracker& tracker) {
  MissionLiveOpsData* data = MissionDataOf(tracker);
  if (!data) return;
  data->EventMissionProgress = Services::Need<MissionLifecycle>().BuildMissionProgress(EventMission, true);
  RefreshMission(*data);
}

void MissionLiveOpsExtension::RefreshMission(MissionLiveOpsData& data) const {
  data.EventMissionProgress->AttachMission(EventMission);
  auto& flags = data.HasRewardedInProgressTierOrder;
  flags.resize(std::max(flags.size(), Tiers.size()));
}

void MissionLiveOpsExtension::UpdateEvent(LiveOpsEventTracker& tracker) {
  MissionLiveOpsData* data = MissionDataOf(tracker);
  if (!data) return;
  RefreshMission(*data);
  const Objective* objective = data->EventMissionProgress->GetObjective();
  if (!objective) return;
  objective->IsCompleted(0);
  if (Services::Need<LiveOpsMissionService>().ShouldBlockMissionRewarding) return;
  const int progress = data->EventMissionProgress->GetCurrentProgress();
  for (size_t tier = 0; tier < Tiers.size(); ++tier) {
    if (Tiers[tier].ProgressRequired > progress || data->HasRewarded(tier)) continue;
    const std::string prompt = GetMissionProgressPromptID(*tracker.Profile);
    if (prompt.empty()) {
      return logger.Error("No Mission Progress Prompt found to update Live Ops Mission Progress");
    }
    const LiveOpsEventIdentifier message(tracker.Id.EventId, prompt, tracker.Id.VariantId);
    Services::Need<LiveOpsManager>().Queue({message.Key, ""});
    return;
  }
}

const MissionEventTier* MissionLiveOpsExtension::FindNextTier(const LiveOpsEventTracker& tracker) const {
  const MissionLiveOpsData* data = MissionDataOf(tracker);
  for (size_t tier = 0; data && tier < Tiers.size(); ++tier) {
    if (!data->HasRewarded(tier)) return &Tiers[tier];
  }
  return nullptr;
}

std::vector<RewardGrant> MissionLiveOpsExtension::GetRewards(const LiveOpsEventTracker& tracker) const {
  const MissionEventTier* tier = FindNextTier(tracker);
  return tier && tier->Reward ? tier->Reward->Rewards : std::vector<RewardGrant>();
}

std::vector<RewardGrant> MissionLiveOpsExtension::GrantRewards(const LiveOpsEventTracker& tracker) {
  const MissionEventTier* tier = FindNextTier(tracker);
  if (!tier) return {};
  MissionLiveOpsData& data = *MissionDataOf(tracker);
  RefreshMission(data);
  if (tier->ProgressRequired > data.EventMissionProgress->GetCurrentProgress()) return {};
  const std::vector<RewardGrant> rewards = GetRewards(tracker);
  const auto index = tier - Tiers.data();
  data.HasRewardedInProgressTierOrder[index] = true;
  LiveOpsManager& events = Services::Need<LiveOpsManager>();
  if (LiveOpsManager::IsSilenced(tracker)) events.DidSilenceEvent();
  return events.RecordPayment(fmt::format("{} {}", data.UniqueId, index), rewards);
}

void MissionLiveOpsExtension::EndEvent(LiveOpsEventTracker& tracker) {
  OrderedMap<std::string, std::vector<RewardGrant>> earnedByPrompt;
  while (const MissionEventTier* tier = FindNextTier(tracker)) {
    const std::string prompt = tier->RewardMessagePromptId;
    const std::vector<RewardGrant> rewards = GrantRewards(tracker);
    if (tier == FindNextTier(tracker)) break;
    if (rewards.empty()) continue;
    auto& earned = earnedByPrompt[prompt];
    earned.insert(earned.end(), rewards.begin(), rewards.end());
  }
  for (const auto& [prompt, rewards] : earnedByPrompt) {
    Services::Need<LiveOpsManager>().GivePrizes({tracker.Id.EventId, prompt, tracker.Id.VariantId}, rewards);
  }
}

void MissionLiveOpsExtension::Describe(Fields& fields) {
  LiveOpsExtension::Describe(fields);
  fields("EventMission", EventMission);
  fields("Tiers", Tiers);
}

float MissionProgressLiveOpsPrompt::GetRewardScale(size_t tier, size_t tiers) const {
  if (!ScaleTieredMissionRewardsOnProgressBar || tiers < 2) return 1;
  return 1 + 0.5f * static_cast<float>(tier) / static_cast<float>(tiers - 1);
}

void MissionProgressLiveOpsPrompt::Describe(Fields& fields) {
  ArtworkLiveOpsPrompt::Describe(fields);
  fields("ScaleTieredMissionRewardsOnProgressBar", ScaleTieredMissionRewardsOnProgressBar);
}
