/*
 * Finds the icon of a reward through the shared content accessor.
 */
#pragma once

#include <memory>
#include <string>

#include "level/view/content/ContentAccessor.h"
#include "presentation/views/RewardablesContent.h"

/// Returns the icon of a reward, or null.
inline std::shared_ptr<Sprite> GetRewardIcon(const std::string& rewardId) {
  const ContentAccessor* accessor = ContentAccessor::Instance();
  const auto* content = accessor ? accessor->GetContent<RewardablesContent>() : nullptr;
  // Null if the accessor or its rewardables content is absent, so callers must cope without an
  // icon.
  return content ? content->GetIconForRewardable(rewardId) : nullptr;
}
