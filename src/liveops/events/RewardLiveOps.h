#pragma once

#include "liveops/events/LiveOpsExtension.h"
#include "liveops/events/LiveOpsPrompt.h"

/// An event that gives something.
class RewardLiveOpsExtension : public LiveOpsExtension, public IRewardableMessageExtension {
 public:
  static constexpr const char* CLASS_ID = "RewardLiveOpsExtension";
  std::vector<RewardGrant> Rewards;
  /// The player gets them once while the event runs; else as often as he takes them.
  bool IsOneTimeReward = true;

  RewardLiveOpsExtension() : LiveOpsExtension(CLASS_ID) {}
  bool IsExtensionValid() const override { return true; }
  std::vector<RewardGrant> GetRewards(const LiveOpsEventTracker& tracker) const override;
  std::vector<RewardGrant> GrantRewards(const LiveOpsEventTracker& tracker) override;
  void Describe(Fields& fields) override;
};

/// Shows like the event's own what the player has got already.
class GivenRewardsExtension : public RewardLiveOpsExtension {
 public:
  explicit GivenRewardsExtension(std::vector<RewardGrant> rewards) { Rewards = std::move(rewards); }
  std::vector<RewardGrant> GrantRewards(const LiveOpsEventTracker&) override { return {}; }
};

/// Shows what the event gives, with a button that takes it.
class RewardLiveOpsPrompt : public ArtworkLiveOpsPrompt {
 public:
  static constexpr const char* CLASS_ID = "RewardLiveOpsPrompt";
  RewardLiveOpsPrompt() : ArtworkLiveOpsPrompt(CLASS_ID) {}
  bool IsMessageValid() const override { return true; }
  bool IsSpent(const LiveOpsEventTracker& tracker) const override;
};

/// Gives the player the event's rewards.
class RewardLiveOpsPromptAction : public LiveOpsPromptAction {
 public:
  static constexpr const char* CLASS_ID = "RewardLiveOpsPromptAction";
  /// Where analytics says that the rewards come from; "IAM_reward" when it is empty.
  std::string OverrideSource;
  /// Set by StartPrompt, never null; without rewards until then. Not part of the data.
  std::shared_ptr<IRewardableMessageExtension> RewardExtension = std::make_shared<RewardLiveOpsExtension>();

  RewardLiveOpsPromptAction() : RewardLiveOpsPromptAction(CLASS_ID, "Action_Reward") {}
  bool StartPrompt(LiveOpsEventTracker& tracker) override;
  bool IsSpent(const LiveOpsEventTracker& tracker) const override;
  void Describe(Fields& fields) override;

 protected:
  using LiveOpsPromptAction::LiveOpsPromptAction;
  void DoAction(LiveOpsEventTracker tracker, Completion done) override;
  /// Takes and gives them in one go: a save knows of both or of neither.
  void Award(const LiveOpsEventTracker& tracker);
  static void SendEvent(const char* event, const LiveOpsEventTracker& tracker,
                        const std::vector<RewardGrant>& rewards);
};
