/*
 * Wraps the console target and passes lines on to it, with ignorable errors lowered to warnings.
 */
#include "framework/resources/KQEngineTarget.h"

#include <algorithm>

#include "framework/values/IgnoredErrorConfiguration.h"

void KQEngineTarget::Install() {
  const auto console = LogControl::Console();
  LogControl::AddTarget(std::make_shared<KQEngineTarget>(console));
  LogControl::RemoveTarget(console);
}

void KQEngineTarget::Write(LogLevel level, const std::string& logger, std::string_view text) {
  if (IgnoredErrorConfiguration::ShouldIgnoreError(text)) {
    level = std::min(level, LogLevel::Warn);
    // The lowered level can now be below the minimum: if that is above `Warn`, the line is
    // dropped.
    if (level < LogControl::MinimumLevel()) return;
  }
  _console->Write(level, logger, text);
}
