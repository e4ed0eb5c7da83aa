/*
 * Counts events by key in periods that begin with a key's first event, and drops ended periods
 * during later calls.
 */
#include "service/RateLimits.h"

#include "framework/core/Log.h"

namespace {
const Logger logger("RateLimits");
}

bool RateLimits::Count(const std::string& key, int most, std::chrono::seconds period, int64_t events) {
  const Time now = std::chrono::steady_clock::now();
  std::lock_guard lock(_lock);
  if (now > _nextCleanup) {
    std::erase_if(_periods, [now](const auto& one) { return one.second.End < now; });
    _nextCleanup = now + std::chrono::minutes(1);
  }
  Period& current = _periods[key];
  if (current.End < now) current = {now + period, 0};
  const auto isAllowed = [&] { return static_cast<double>(current.Count) <= most * _factor; };
  const bool wasAllowed = isAllowed();
  current.Count += events;
  // Only the call that crosses the limit logs: with 100 allowed and a factor of 1, that from 100
  // to 101.
  if (wasAllowed && !isAllowed()) logger.Error("too many {}; --limits allows more", key);
  return isAllowed();
}
