#pragma once

#include <cstdint>
#include <optional>
#include <string>

/// Parts of an id created by TimedReward::GenerateTimedRewardIdentifier.
struct TimedRewardId {
  std::string BaseRewardId;
  int32_t Minutes = 0;

  /// Returns nothing if there is no valid number of minutes. Doesn't check the prefix.
  static std::optional<TimedRewardId> Parse(const std::string& id);
  int64_t Milliseconds() const { return int64_t{Minutes} * 60000; }
  /// As a countdown: "30:00", "1h 30m".
  std::string GetFormattedDuration() const;
};
