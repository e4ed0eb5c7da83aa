#pragma once

#include "ui/rewards/RewardableItemView.h"

/// Shows several rewards. Their entrance animations can start one after the other.
class RewardableItemGroupView : public Component {
 public:
  static constexpr const char* ClassName = "RewardableItemGroupView";
  /// Seconds between two rewards.
  float RewardFloatDelayTime = 0.85f;
  /// Hidden until the rewards are displayed.
  Handle<EngineObject> ContentContainer;
  /// Template for additional views.
  Handle<RewardableItemView> ExampleContent;
  std::vector<Handle<RewardableItemView>> ExistingContent;
  /// Views of the current rewards, in order.
  std::vector<Handle<RewardableItemView>> ActiveContent;

  void Describe(Fields& fields) override;
  /// shouldSplitMultiple: shows a single reward with an amount, such as three boosters, as separate items.
  /// Coins are never split.
  virtual void Populate(std::vector<RewardGrant> rewards, bool displayImmediately, bool shouldSplitMultiple);
  void DisplayRewards();
  /// Returns null if the group doesn't contain this reward.
  RewardableItemView* GetRewardView(const std::string& rewardId, bool lookForPrefixOnly) const;

 protected:
  void OnCreate() override;
  /// Starts the animations, because rewards are usually set before their popup is shown. Also restarts them
  /// when the popup returns from the backlog.
  void OnEnable() override;

 private:
  bool _areDisplayed = false;
};
