/*
 * Shows a set of rewards as item views and starts their entrances one after the other. Populate
 * fills ActiveContent, first from the views in ExistingContent, then with clones of
 * ExampleContent. DisplayRewards reveals the container and starts the animations through OnEnable,
 * which does nothing while _areDisplayed is false, so rewards that are held back stay still.
 */
#include "ui/rewards/RewardableItemGroupView.h"

#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "meta/rewards/RewardIds.h"

void RewardableItemGroupView::Describe(Fields& fields) {
  fields("RewardFloatDelayTime", RewardFloatDelayTime);
  fields("ContentContainer", ContentContainer);
  fields("ExampleContent", ExampleContent);
  fields("ExistingContent", ExistingContent);
}

void RewardableItemGroupView::OnCreate() {
  if (ExampleContent) ExampleContent->Object().SetActive(false);
}

void RewardableItemGroupView::Populate(std::vector<RewardGrant> rewards, bool displayImmediately,
                                       bool shouldSplitMultiple) {
  if (shouldSplitMultiple && rewards.size() == 1 && rewards[0].Id != RewardIds::Coin &&
      rewards[0].Amount > 1) {
    // Three boosters in one grant become three grants of 1. The copy is made first because assign
    // overwrites the element it comes from.
    const RewardGrant one(rewards[0].Id, 1);
    rewards.assign(rewards[0].Amount, one);
  }
  // Reuses views that are part of the template; others are destroyed.
  for (const auto& old : std::exchange(ActiveContent, {})) {
    const bool isKept =
        std::find(ExistingContent.begin(), ExistingContent.end(), old) != ExistingContent.end();
    if (old && !isKept) old->Object().Destroy();
  }
  const auto show = [&](RewardableItemView& view) {
    view.Object().SetActive(true);
    if (view.DescriptionLbl) view.DescriptionLbl->Object().SetActive(true);
    // The size is the index of the next reward, so the view may be added only after this line.
    view.Populate(rewards[ActiveContent.size()]);
    ActiveContent.push_back(&view);
  };
  for (const auto& existing : ExistingContent) {
    if (!existing) continue;
    if (ActiveContent.size() < rewards.size()) {
      show(*existing);
      continue;
    }
    // Surplus views are hidden and not destroyed, so a later call with more rewards can use them
    // again.
    existing->Object().SetActive(false);
    if (existing->DescriptionLbl) existing->DescriptionLbl->Object().SetActive(false);
  }
  if (!ExampleContent || !ContentContainer) return;
  while (ActiveContent.size() < rewards.size()) {
    EngineObject& made = GetEngine().Clone(ExampleContent->Object(), ContentContainer.Get());
    show(*made.GetComponent<RewardableItemView>());
  }
  if (displayImmediately) {
    DisplayRewards();
  } else {
    _areDisplayed = false;
    ContentContainer->SetActive(false);
  }
}

void RewardableItemGroupView::DisplayRewards() {
  if (!ContentContainer) return;
  ContentContainer->SetActive(true);
  _areDisplayed = true;
  // If the group isn't running yet, the animations wait for the engine's own call of OnEnable.
  if (IsRunning()) OnEnable();
}

void RewardableItemGroupView::OnEnable() {
  if (!_areDisplayed) return;
  // Drops entrances still waiting from an earlier start, so they don't play on top of the new
  // ones.
  StopRoutines();
  for (size_t i = 0; i < ActiveContent.size(); ++i) {
    // Holds a handle, because another Populate may destroy the view before its delay is over.
    const auto floatIn = [view = ActiveContent[i]] {
      if (view) view->PlayDisplayAnimation();
    };
    // With 0.85 seconds between rewards, the first three start at 0, 0.85 and 1.7 seconds.
    Delay(floatIn, static_cast<float>(i) * RewardFloatDelayTime);
  }
}

RewardableItemView* RewardableItemGroupView::GetRewardView(const std::string& rewardId,
                                                           bool lookForPrefixOnly) const {
  for (const auto& view : ActiveContent) {
    if (!view) continue;
    if (lookForPrefixOnly ? view->RewardId.starts_with(rewardId) : view->RewardId == rewardId)
      return view.Get();
  }
  return nullptr;
}
