#pragma once

#include <string>
#include <vector>

#include "framework/core/LogControl.h"

/// Receives log lines on any thread and passes relevant ones to the main thread.
class GameSparksTarget : public LogTarget {
 public:
  void Write(LogLevel level, const std::string& logger, std::string_view text) override;
};

/// Reports logged errors to the back end through the account's queue. Owned by the application context.
class GameSparksLogger {
 public:
  GameSparksLogger();
  ~GameSparksLogger();

  /// Set at log-in if the back end sends keywords. Not used yet.
  std::vector<std::string> Keywords;

  static bool ShouldSend(std::string_view message, LogLevel level);

 private:
  const std::shared_ptr<LogTarget> _target = std::make_shared<GameSparksTarget>();
};
