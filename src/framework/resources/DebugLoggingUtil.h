#pragma once

#include <atomic>

#include "framework/core/LogControl.h"
#include "framework/core/Signal.h"
#include "framework/threading/ApplicationLifecycle.h"

/// Changes the log level at run time, on the main thread only. `ReportTime` can be called on any thread.
class DebugLoggingUtil {
 public:
  /// Raised by `SetLogLevel` with the new minimum level.
  static inline Signal<LogLevel> LogLevelListener;

  static void SetLogLevel(LogLevel minLevel) {
    LogControl::SetMinimumLevel(minLevel);
    LogLevelListener(minLevel);
  }
  static LogLevel GetLogLevel() { return LogControl::MinimumLevel(); }

  /// Returns whether loading times of files should be logged.
  static inline std::atomic<bool (*)()> IsFileTimingEnabled = nullptr;
  static void ReportTime(const Logger& reader, const std::string& step) {
    if (!reader.IsOn(LogLevel::Trace)) return;
    const auto isWanted = IsFileTimingEnabled.load();
    if (!isWanted || !isWanted()) return;
    const double seconds = static_cast<double>(ApplicationLifecycle::GetElapsed()) / 1000;
    reader.Trace("Timer | {0} | {1} ({2}s)", reader.Name(), step, seconds);
  }
};
