#pragma once

#include <map>
#include <string>
#include <vector>

#include "liveops/events/ContentReferences.h"

/// Finds rewards with an amount that is probably a slip, by comparing them with those of the shipped content.
class RewardSizes {
 public:
  /// Adds the rewards of shipped content.
  void Learn(const Describable& content);
  std::vector<ContentReferences::Finding> FindHuge(const Describable& content) const;

 private:
  /// Largest amount of each reward. Gifts and sold products are compared separately.
  std::map<std::string, int64_t> _largest;
};
