#pragma once

#include <atomic>

#include "framework/core/LogControl.h"
#include "framework/core/Signal.h"
#include "framework/threading/ApplicationLifecycle.h"

/// Changes at run time how much is logged. Main thread, but for the times.
class DebugLoggingUtil {
 public:
  /// Told each new lowest level.
  static inline Signal<LogLevel> LogLevelListener;

  static void SetLogLevel(LogLevel minLevel) {
    LogControl::SetMinimumLevel(minLevel);
    LogLevelListener(minLevel);
  }
  static LogLevel GetLogLevel() { return LogControl::MinimumLevel(); }

  /// Whether developers want to know when each file is read.
  static inline std::atomic<bool (*)()> AreTimesOfFilesWanted = nullptr;
  static void ReportTime(const Logger& reader, const std::string& step) {
    if (!reader.IsOn(LogLevel::Trace)) return;
    const auto isWanted = AreTimesOfFilesWanted.load();
    if (!isWanted || !isWanted()) return;
    const double seconds = static_cast<double>(ApplicationLifecycle::GetElapsed()) / 1000;
    reader.Trace("Timer | {0} | {1} ({2}s)", reader.Name(), step, seconds);
  }
};
