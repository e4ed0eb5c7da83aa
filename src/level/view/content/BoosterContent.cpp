/*
 * Looks up a booster's icon, first in the override art and then among the rewards' icons.
 */
#include "level/view/content/BoosterContent.h"

#include "level/view/content/ContentAccessor.h"
#include "presentation/views/RewardablesContent.h"

std::shared_ptr<Sprite> BoosterContent::GetIcon(const std::string& boosterId) {
  const ContentAccessor* contents = ContentAccessor::Instance();
  if (!contents) return nullptr;
  const auto* boosters = contents->GetContent<BoosterContent>();
  // A null picture counts as no override, so the rewards are asked next.
  if (auto icon = boosters ? boosters->OverrideBoosterArt.Get(boosterId) : nullptr) return icon;
  const auto* rewards = contents->GetContent<RewardablesContent>();
  return rewards ? rewards->GetIconForRewardable(boosterId) : nullptr;
}
