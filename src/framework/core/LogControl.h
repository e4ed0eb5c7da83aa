#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "framework/core/Log.h"

/// Receives log lines, on the thread that logs.
class LogTarget {
 public:
  virtual ~LogTarget() = default;
  virtual void Write(LogLevel level, const std::string& logger, std::string_view text) = 0;
};

/// The minimum log level and the log targets. By default, the terminal is the only target.
class LogControl {
 public:
  static void SetMinimumLevel(LogLevel level);
  static LogLevel MinimumLevel();
  /// The target that writes to the terminal.
  static std::shared_ptr<LogTarget> Console();
  static void AddTarget(std::shared_ptr<LogTarget> target);
  static void RemoveTarget(const std::shared_ptr<LogTarget>& target);
};
