#pragma once

#include <optional>
#include <stdexcept>

#include "framework/values/TimeUtils.h"

/// Once locked, it opens by itself after its time, by the device's clock.
class TimeLock {
 public:
  /// Unix milliseconds; nothing while it is open.
  std::optional<int64_t> LockedUntil;

  explicit TimeLock(int64_t milliseconds) : _duration(milliseconds) {}
  bool IsLocked() const { return LockedUntil && TimeUtils::GetTimeNowInMilliseconds() < *LockedUntil; }
  /// False when it was locked already.
  bool TryToLock() {
    if (IsLocked()) return false;
    LockedUntil = TimeUtils::GetTimeNowInMilliseconds() + _duration;
    return true;
  }
  /// Throws when it was locked already.
  void Lock() {
    if (!TryToLock()) throw std::logic_error("already locked");
  }
  void Unlock() { LockedUntil.reset(); }

 private:
  int64_t _duration;
};
