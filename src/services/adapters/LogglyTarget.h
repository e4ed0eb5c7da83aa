#pragma once

#include <atomic>
#include <deque>
#include <memory>
#include <mutex>
#include <string>

#include "framework/core/LogControl.h"
#include "framework/core/Signal.h"

class HttpClient;

/// Sends log lines to a collector in sequence. Lines that can't be sent are dropped.
class LogglyBehaviour {
 public:
  explicit LogglyBehaviour(std::shared_ptr<HttpClient> http);

  struct Line {
    std::string Message, Level, Stack;
  };
  /// Any thread.
  void Log(Line line);

 private:
  void SendNext();
  /// Adds the player's ids, the game's version and the server environment.
  static std::string ToJson(const Line& line);

  std::shared_ptr<HttpClient> _http;
  std::mutex _lock;
  std::deque<Line> _queue;
  bool _isSending = false;
  Subscription _onFrame;
  std::shared_ptr<bool> _life = std::make_shared<bool>(true);
};

/// Sends the log to a collector. To install it:
/// `LogControl::AddTarget(std::make_shared<LogglyTarget>(sender))`.
class LogglyTarget : public LogTarget {
 public:
  std::atomic<bool> Enabled = true;

  explicit LogglyTarget(std::shared_ptr<LogglyBehaviour> loggly) : _loggly(std::move(loggly)) {}
  void Write(LogLevel level, const std::string& logger, std::string_view text) override;

 private:
  std::shared_ptr<LogglyBehaviour> _loggly;
};
