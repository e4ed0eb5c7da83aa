#pragma once

#include <optional>
#include <stdexcept>

#include "framework/values/TimeUtils.h"

/// A lock that opens automatically after a time, measured by the device's clock.
class TimeLock {
 public:
  /// Unix milliseconds. Empty or in the past while unlocked.
  std::optional<int64_t> LockedUntil;

  explicit TimeLock(int64_t milliseconds) : _duration(milliseconds) {}
  bool IsLocked() const { return LockedUntil && TimeUtils::GetTimeNowInMilliseconds() < *LockedUntil; }
  /// Returns false if it is already locked.
  bool TryToLock() {
    if (IsLocked()) return false;
    LockedUntil = TimeUtils::GetTimeNowInMilliseconds() + _duration;
    return true;
  }
  /// Throws if it is already locked.
  void Lock() {
    if (!TryToLock()) throw std::logic_error("already locked");
  }
  void Unlock() { LockedUntil.reset(); }

 private:
  int64_t _duration;
};
