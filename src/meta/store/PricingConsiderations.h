#pragma once

#include <string>

#include "framework/core/OrderedMap.h"

/// Values that affect prices, by name.
struct PricingConsiderations : OrderedMap<std::string, float> {
  /// Progress towards the level's goal: from 0 to 1, or -1 for a level without a goal.
  static constexpr const char* AffectedByGoalProgress = "GoalProgress";
  using OrderedMap::OrderedMap;
};
