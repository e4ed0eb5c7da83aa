#pragma once

#include <string>
#include <vector>

#include "framework/core/LogControl.h"

/// Hears what is logged on any thread, and hands what is worth it to the main one.
class GameSparksTarget : public LogTarget {
 public:
  void Write(LogLevel level, const std::string& logger, std::string_view text) override;
};

/// Reports the errors that the game logs to the back end, through the account's queue. Owned by the
/// application context.
class GameSparksLogger {
 public:
  GameSparksLogger();
  ~GameSparksLogger();

  /// Set when the player logs in.
  std::vector<std::string> Keywords;

  static bool ShouldSend(std::string_view message, LogLevel level);

 private:
  const std::shared_ptr<LogTarget> _target = std::make_shared<GameSparksTarget>();
};
