#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "framework/core/Log.h"

/// Where log lines go. Called on the thread that logs.
class LogTarget {
 public:
  virtual ~LogTarget() = default;
  virtual void Write(LogLevel level, const std::string& logger, std::string_view text) = 0;
};

/// The level below which nothing is logged, and the list of targets. The terminal is the first target.
class LogControl {
 public:
  static void SetMinimumLevel(LogLevel level);
  static LogLevel MinimumLevel();
  /// The target that writes to the terminal.
  static std::shared_ptr<LogTarget> Console();
  static void AddTarget(std::shared_ptr<LogTarget> target);
  static void RemoveTarget(const std::shared_ptr<LogTarget>& target);
};
