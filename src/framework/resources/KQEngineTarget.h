#pragma once

#include "framework/core/LogControl.h"

/// Writes log lines to the console and downgrades known harmless errors to warnings. `Install` replaces the
/// plain console target at the start.
class KQEngineTarget : public LogTarget {
 public:
  explicit KQEngineTarget(std::shared_ptr<LogTarget> console) : _console(std::move(console)) {}
  static void Install();

  void Write(LogLevel level, const std::string& logger, std::string_view text) override;

 private:
  std::shared_ptr<LogTarget> _console;
};
