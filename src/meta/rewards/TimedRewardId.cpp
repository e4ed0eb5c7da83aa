/*
 * Splits the id of a timed reward at '!' into item and minutes, and formats the duration.
 */
#include "meta/rewards/TimedRewardId.h"

#include <charconv>

#include "context/KQTimeUtils.h"
#include "framework/core/Text.h"

std::optional<TimedRewardId> TimedRewardId::Parse(const std::string& id) {
  const auto parts = Split(id, '!');
  if (parts.size() < 3) return std::nullopt;
  TimedRewardId reward{parts[1], 0};
  const char* end = parts[2].data() + parts[2].size();
  const auto [stop, error] = std::from_chars(parts[2].data(), end, reward.Minutes);
  // Comparing stop with end rejects trailing text: "30x" yields 30, but parsing stops at the x.
  if (error != std::errc() || stop != end) return std::nullopt;
  return reward;
}

std::string TimedRewardId::GetFormattedDuration() const {
  return KQTimeUtils::GetShortFormat(Milliseconds());
}
