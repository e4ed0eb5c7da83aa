#pragma once

#include <cstdint>
#include <optional>
#include <string>

/// What a timed reward is and how long it lasts. As a text "time-limited!lives_unrestricted!30".
struct TimedRewardId {
  static constexpr const char* Prefix = "time-limited";

  std::string BaseRewardId;
  int32_t Minutes = 0;

  /// Nothing for any other text.
  static std::optional<TimedRewardId> Parse(const std::string& id);
  std::string Export() const { return Prefix + ("!" + BaseRewardId) + "!" + std::to_string(Minutes); }

  int64_t Milliseconds() const { return int64_t{Minutes} * 60000; }
  /// As a countdown: "30:00", "1h 30m".
  std::string GetFormattedDuration() const;
};
