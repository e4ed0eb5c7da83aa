/*
 * Lets callers start, query and drop timers by name through an interface, so that another
 * implementation can take over. The default one keeps its state in a map, in which a finished
 * timer stays until it is cleared or started again.
 */
#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <unordered_map>

/// Named timers of a session. A mechanic or responder that implements this interface can replace the
/// session's own timers.
class ITimeSpanController {
 public:
  virtual ~ITimeSpanController() = default;
  virtual void StartTimer(const std::string& identifier, int durationInSeconds) = 0;
  virtual bool HasTimerStopped(const std::string& identifier) = 0;
  virtual void ClearTimer(const std::string& identifier) = 0;
  virtual bool HasTimer(const std::string& identifier) = 0;
  virtual bool DoesWantControlOfTimeSpans() = 0;
  virtual bool DoesWantControlOfThisTimeSpan(const std::string& identifier) = 0;
};

/// Timers that use the device's clock.
class TimeSpanController : public ITimeSpanController {
 public:
  void StartTimer(const std::string& identifier, int durationInSeconds) override;
  bool HasTimerStopped(const std::string& identifier) override;
  void ClearTimer(const std::string& identifier) override { _trackers.erase(identifier); }
  // Also true for a timer that has run out, whereas `HasTimerStopped` is also true for an unknown
  // one.
  bool HasTimer(const std::string& identifier) override { return _trackers.contains(identifier); }
  bool DoesWantControlOfTimeSpans() override { return true; }
  bool DoesWantControlOfThisTimeSpan(const std::string&) override { return true; }

 private:
  struct TimeTracker {
    int DurationInSeconds;
    // In milliseconds, unlike the duration.
    int64_t TimeStart;
  };
  std::unordered_map<std::string, TimeTracker> _trackers;
};
