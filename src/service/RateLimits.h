#pragma once

#include <chrono>
#include <mutex>
#include <string>
#include <unordered_map>

/// Counts events by key, such as the requests of a network address. Any thread. Each server has its own
/// counts.
class RateLimits {
 public:
  /// factor: multiplies all limits.
  explicit RateLimits(double factor) : _factor(factor) {}

  /// Adds events with this key, and returns false if there were more than `most` within the period. The log
  /// names each exceeded limit once a period, so the key describes the events: "new accounts of 10.0.0.1".
  bool Count(const std::string& key, int most, std::chrono::seconds period, int64_t events = 1);

 private:
  using Time = std::chrono::steady_clock::time_point;
  struct Period {
    Time End;
    int64_t Count = 0;
  };

  const double _factor;
  std::mutex _lock;
  std::unordered_map<std::string, Period> _periods;
  Time _nextCleanup;
};
