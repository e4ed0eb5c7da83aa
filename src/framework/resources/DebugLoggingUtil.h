#pragma once

#include "framework/core/LogControl.h"
#include "framework/core/Signal.h"

/// Changes at run time how much is logged. Main thread.
class DebugLoggingUtil {
 public:
  /// Told each new lowest level.
  static inline Signal<LogLevel> LogLevelListener;

  static void SetLogLevel(LogLevel minLevel) {
    LogControl::SetMinimumLevel(minLevel);
    LogLevelListener(minLevel);
  }
  static LogLevel GetLogLevel() { return LogControl::MinimumLevel(); }
};
