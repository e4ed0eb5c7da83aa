#pragma once

#include <cstdint>
#include <optional>
#include <string>

/// The parts of an id made by TimedReward::GenerateTimedRewardIdentifier.
struct TimedRewardId {
  std::string BaseRewardId;
  int32_t Minutes = 0;

  /// Nothing for any other text.
  static std::optional<TimedRewardId> Parse(const std::string& id);
  int64_t Milliseconds() const { return int64_t{Minutes} * 60000; }
  /// As a countdown: "30:00", "1h 30m".
  std::string GetFormattedDuration() const;
};
