#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include "sdk/recorder/Recorder.h"

class LogTarget;

/// The line to the service that collects crashes and errors, recorded on the device. When the game crashes,
/// the stack and the last log lines are written down with the little that is still safe to use, for the next
/// start to report. Main thread.
class CrashReporter {
 public:
  explicit CrashReporter(const std::filesystem::path& own);
  ~CrashReporter();

  void SetUserIdentifier(const std::string& id) { _records.Write("user", {{"user", id}}); }
  void Log(const std::string& line) { _records.Write("log", {{"text", line}}); }
  void RecordException(const std::string& name, const std::string& reason, const std::string& stack) {
    _records.Write("exception", {{"name", name}, {"reason", reason}, {"stack", stack}});
  }

  /// What the last run of the game left when it crashed, once: nothing when it ended well.
  std::optional<std::string> TakeLastCrash();

  /// The functions that led here, the innermost first, one a line. Any thread.
  static std::string Stack();

 private:
  Recorder _records;
  std::filesystem::path _crashFile;
  std::shared_ptr<LogTarget> _lastLines;
};
