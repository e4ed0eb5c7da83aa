#pragma once

#include <map>
#include <string>
#include <vector>

#include "liveops/events/ContentReferences.h"

/// Finds rewards, tasks and coin prices that are probably slips, by comparing them with those of the shipped
/// content.
class UsualAmounts {
 public:
  /// Adds the rewards, tasks and prices of shipped content.
  void Learn(const Describable& content);
  std::vector<ContentReferences::Finding> FindSlips(const Describable& content) const;

 private:
  struct Range {
    float Smallest, Largest;
  };

  /// Largest amount of each reward. Gifts and sold products are compared separately.
  std::map<std::string, int64_t> _largestReward;
  /// By `Product::Identifier`.
  std::map<std::string, Range> _prices;
  int _longestTask = 0;
};
