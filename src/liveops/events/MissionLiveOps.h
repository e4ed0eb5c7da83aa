#pragma once

#include "guidance/missions/model/MissionProgress.h"
#include "liveops/events/RewardLiveOps.h"
#include "meta/player/LiveOpsTrackingData.h"

/// A reward of the mission, earned at a certain progress.
class MissionEventTier : public Describable {
 public:
  int32_t ProgressRequired = 0;
  std::shared_ptr<RewardLiveOpsExtension> Reward;
  /// Content id of the prompt with the reward.
  std::string RewardMessagePromptId;
  void Describe(Fields& fields) override;
};

/// The player's record of a running event with a mission.
class MissionLiveOpsData : public CopiedByValue<MissionLiveOpsData, LiveOpsEventData> {
 public:
  static constexpr const char* CLASS_ID = "MissionLiveOpsData";
  /// Never null.
  std::shared_ptr<MissionProgress> EventMissionProgress = std::make_shared<MissionProgress>();
  /// For each tier, whether its reward was collected.
  std::vector<bool> HasRewardedInProgressTierOrder;
  /// Copied from the event's file, so that earned rewards are granted even if it is gone. Not compared:
  /// devices with different versions of the file would sync again and again.
  std::vector<MissionEventTier> Tiers;

  MissionLiveOpsData() : CopiedByValue(CLASS_ID) {}
  /// Returns true if all rewards were collected and the event can be hidden.
  bool IsSilenced(const LiveOpsEventProfile& profile) const override;
  bool HasRewarded(size_t tier) const {
    return tier < HasRewardedInProgressTierOrder.size() && HasRewardedInProgressTierOrder[tier];
  }
  /// Returns the progress that decides which tiers are reached, or -1 without a mission. Objectives that
  /// count nothing, such as "complete level 1", reach all tiers at once.
  int GetProgress() const;
  /// Returns null if all rewards were collected.
  const MissionEventTier* FindNextTier() const;
  /// Marks the next tier as rewarded if it is reached. Returns its rewards, or none if it isn't reached or
  /// they were already granted. The caller must grant them before the next save.
  std::vector<RewardGrant> TakeNextRewards();
  void GrantEarnedRewards() override;
  void Merge(const LiveOpsEventData& local, const LiveOpsEventData& cache,
             const LiveOpsEventData& remote) override;
  bool HasSameValues(const MissionLiveOpsData& other) const;
  void Describe(Fields& fields) override;
};

/// Adds a mission with tiers of rewards. When a tier is reached, the event's progress prompt is queued.
class MissionLiveOpsExtension : public LiveOpsExtension, public IRewardableMessageExtension {
 public:
  static constexpr const char* CLASS_ID = "MissionLiveOpsExtension";
  /// Format of its id: "EVENT-<event id>-<eight characters>".
  std::shared_ptr<const Mission> EventMission;
  /// Lowest first.
  std::vector<MissionEventTier> Tiers;

  MissionLiveOpsExtension() : LiveOpsExtension(CLASS_ID) {}
  int GetPriority() const override { return 1; }
  bool IsExtensionValid() const override;
  bool GenerateEvent(const std::string& key, LiveOpsEventTracker& tracker) override;
  void StartEvent(LiveOpsEventTracker& tracker) override;
  void UpdateEvent(LiveOpsEventTracker& tracker) override;
  void EndEvent(LiveOpsEventTracker& tracker) override;
  /// Returns the rewards of the next tier, whether it is reached or not.
  std::vector<RewardGrant> GetRewards(const LiveOpsEventTracker& tracker) const override;
  /// Returns an empty list if the next tier isn't reached or its rewards were already granted.
  std::vector<RewardGrant> GrantRewards(const LiveOpsEventTracker& tracker) override;
  void Describe(Fields& fields) override;

 private:
  bool HasValidMission() const { return EventMission && EventMission->IsValidForLiveOpsUse(); }
  /// Returns the player's record with the event's current content, or null.
  MissionLiveOpsData* RefreshMission(const LiveOpsEventTracker& tracker) const;
};

/// Shows the progress in the event's mission.
class MissionProgressLiveOpsPrompt : public ArtworkLiveOpsPrompt {
 public:
  static constexpr const char* CLASS_ID = "MissionProgressLiveOpsPrompt";
  /// Shows later rewards larger on the progress bar.
  bool ScaleTieredMissionRewardsOnProgressBar = false;

  MissionProgressLiveOpsPrompt() : ArtworkLiveOpsPrompt(CLASS_ID) {}
  /// Scale of a tier's reward on the progress bar.
  float GetRewardScale(size_t tier, size_t tiers) const;
  void Describe(Fields& fields) override;
};
