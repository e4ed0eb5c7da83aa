#pragma once

#include "liveops/events/LiveOpsExtension.h"
#include "liveops/events/LiveOpsPrompt.h"

/// Rewards of an event.
class RewardLiveOpsExtension : public LiveOpsExtension, public IRewardableMessageExtension {
 public:
  static constexpr const char* CLASS_ID = "RewardLiveOpsExtension";
  std::vector<RewardGrant> Rewards;
  /// If false, the rewards can be collected repeatedly.
  bool IsOneTimeReward = true;

  RewardLiveOpsExtension() : LiveOpsExtension(CLASS_ID) {}
  bool IsExtensionValid() const override { return true; }
  std::vector<RewardGrant> GetRewards(const LiveOpsEventTracker& tracker) const override;
  std::vector<RewardGrant> GrantRewards(const LiveOpsEventTracker& tracker) override;
  void Describe(Fields& fields) override;
};

/// Displays rewards that were already granted.
class GivenRewardsExtension : public RewardLiveOpsExtension {
 public:
  explicit GivenRewardsExtension(std::vector<RewardGrant> rewards) { Rewards = std::move(rewards); }
  std::vector<RewardGrant> GetRewards(const LiveOpsEventTracker&) const override { return Rewards; }
  std::vector<RewardGrant> GrantRewards(const LiveOpsEventTracker&) override { return {}; }
};

/// Shows the event's rewards with a button for collecting them.
class RewardLiveOpsPrompt : public ArtworkLiveOpsPrompt {
 public:
  static constexpr const char* CLASS_ID = "RewardLiveOpsPrompt";
  RewardLiveOpsPrompt() : ArtworkLiveOpsPrompt(CLASS_ID) {}
  bool IsMessageValid() const override { return true; }
  bool IsSpent(const LiveOpsEventTracker& tracker) const override;
};

/// Grants the event's rewards.
class RewardLiveOpsPromptAction : public LiveOpsPromptAction {
 public:
  static constexpr const char* CLASS_ID = "RewardLiveOpsPromptAction";
  /// Source reported to analytics. Empty: "IAM_reward".
  std::string OverrideSource;
  /// Set before the prompt is shown. Never null, but without rewards until then. Not serialized.
  std::shared_ptr<IRewardableMessageExtension> RewardExtension = std::make_shared<RewardLiveOpsExtension>();

  RewardLiveOpsPromptAction() : RewardLiveOpsPromptAction(CLASS_ID, "Action_Reward") {}
  bool StartPrompt(LiveOpsEventTracker& tracker) override;
  bool IsSpent(const LiveOpsEventTracker& tracker) const override;
  void Describe(Fields& fields) override;

 protected:
  using LiveOpsPromptAction::LiveOpsPromptAction;
  void DoAction(LiveOpsEventTracker tracker, Completion done) override;
  /// Marks and grants the rewards in one step, so that a save contains either both changes or none.
  void Award(const LiveOpsEventTracker& tracker);
  static void SendEvent(const char* event, const LiveOpsEventTracker& tracker,
                        const std::vector<RewardGrant>& rewards);
};
