#pragma once

#include "framework/core/LogControl.h"

/// Writes log lines to the console, and treats errors that are known to mean little as warnings. Start-up
/// puts one in the place of the bare console with `Install`.
class KQEngineTarget : public LogTarget {
 public:
  explicit KQEngineTarget(std::shared_ptr<LogTarget> console) : _console(std::move(console)) {}
  static void Install();

  void Write(LogLevel level, const std::string& logger, std::string_view text) override;

 private:
  std::shared_ptr<LogTarget> _console;
};
