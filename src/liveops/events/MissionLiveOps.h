#pragma once

#include "guidance/missions/model/MissionProgress.h"
#include "liveops/events/RewardLiveOps.h"
#include "meta/player/LiveOpsTrackingData.h"

/// What the player has to do with a running event that has a mission.
class MissionLiveOpsData : public CopiedByValue<MissionLiveOpsData, LiveOpsEventData> {
 public:
  static constexpr const char* CLASS_ID = "MissionLiveOpsData";
  /// Never null.
  std::shared_ptr<MissionProgress> EventMissionProgress = std::make_shared<MissionProgress>();
  /// For each tier whether its reward was taken.
  std::vector<bool> HasRewardedInProgressTierOrder;

  MissionLiveOpsData() : CopiedByValue(CLASS_ID) {}
  /// Every tier's reward was taken, and the event allows for falling silent then.
  bool IsSilenced(const LiveOpsEventProfile& profile) const override;
  bool HasRewarded(size_t tier) const {
    return tier < HasRewardedInProgressTierOrder.size() && HasRewardedInProgressTierOrder[tier];
  }
  void Merge(const LiveOpsEventData& local, const LiveOpsEventData& cache,
             const LiveOpsEventData& remote) override;
  bool HasSameValues(const MissionLiveOpsData& other) const;
  void Describe(Fields& fields) override;
};

/// A reward on the way to the mission's end.
class MissionEventTier : public Describable {
 public:
  int32_t ProgressRequired = 0;
  std::shared_ptr<RewardLiveOpsExtension> Reward;
  /// The content id of the reward prompt that gives it.
  std::string RewardMessagePromptId;
  void Describe(Fields& fields) override;
};

/// Gives an event a mission with rewards in tiers. As soon as one is reached, the event's progress prompt
/// waits to be shown.
class MissionLiveOpsExtension : public LiveOpsExtension, public IRewardableMessageExtension {
 public:
  static constexpr const char* CLASS_ID = "MissionLiveOpsExtension";
  /// Its id is "EVENT-<event id>-<eight letters>".
  std::shared_ptr<const Mission> EventMission;
  /// The lowest first.
  std::vector<MissionEventTier> Tiers;

  MissionLiveOpsExtension() : LiveOpsExtension(CLASS_ID) {}
  int GetPriority() const override { return 1; }
  bool IsExtensionValid() const override;
  bool GenerateEvent(const std::string& key, LiveOpsEventTracker& tracker) override;
  void StartEvent(LiveOpsEventTracker& tracker) override;
  void UpdateEvent(LiveOpsEventTracker& tracker) override;
  /// Gives what was reached and not yet taken, and the player reads of it at the next quiet moment.
  void EndEvent(LiveOpsEventTracker& tracker) override;
  /// Those of the next tier, whether it is reached or not: who asks knows that.
  std::vector<RewardGrant> GetRewards(const LiveOpsEventTracker& tracker) const override;
  /// Nothing when it isn't reached, or was given when the event ended.
  std::vector<RewardGrant> GrantRewards(const LiveOpsEventTracker& tracker) override;
  void Describe(Fields& fields) override;

 private:
  bool HasValidMission() const { return EventMission && EventMission->IsValidForLiveOpsUse(); }
  /// The event may have been changed since it started for this player.
  void RefreshMission(MissionLiveOpsData& data) const;
  /// Null when all were taken.
  const MissionEventTier* FindNextTier(const LiveOpsEventTracker& tracker) const;
};

/// Shows how far the player is with the event's mission.
class MissionProgressLiveOpsPrompt : public ArtworkLiveOpsPrompt {
 public:
  static constexpr const char* CLASS_ID = "MissionProgressLiveOpsPrompt";
  /// Later tiers are shown larger.
  bool ScaleTieredMissionRewardsOnProgressBar = false;

  MissionProgressLiveOpsPrompt() : ArtworkLiveOpsPrompt(CLASS_ID) {}
  void Describe(Fields& fields) override;
};
