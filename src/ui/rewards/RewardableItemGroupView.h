#pragma once

#include "ui/rewards/RewardableItemView.h"

/// Shows several rewards, which float in one after the other.
class RewardableItemGroupView : public Component {
 public:
  static constexpr const char* ClassName = "RewardableItemGroupView";
  /// Seconds between two rewards.
  float RewardFloatDelayTime = 0.85f;
  /// Hidden until the rewards are displayed.
  Handle<EngineObject> ContentContainer;
  /// More are made like this one, when those that are there don't suffice.
  Handle<RewardableItemView> ExampleContent;
  std::vector<Handle<RewardableItemView>> ExistingContent;
  /// Those that show the current rewards, in their order.
  std::vector<Handle<RewardableItemView>> ActiveContent;

  void Describe(Fields& fields) override;
  /// When split, three boosters of one kind are shown as three; coins never are.
  virtual void Populate(std::vector<RewardGrant> rewards, bool displayImmediately, bool shouldSplitMultiple);
  void DisplayRewards();
  /// Null when it isn't shown.
  RewardableItemView* GetRewardView(const std::string& rewardId, bool lookForPrefixOnly) const;

 protected:
  void OnCreate() override;
  /// The popup around it is mostly filled before it is shown, and may come back from behind another one.
  void OnEnable() override;

 private:
  bool _areDisplayed = false;
};
