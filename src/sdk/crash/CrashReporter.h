#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include "sdk/recorder/Recorder.h"

class LogTarget;

/// Client of the crash reporting service. Records crashes and errors on the device. When the game crashes,
/// writes the stack and the last log lines to a file, to be reported at the next start. Main thread only.
class CrashReporter {
 public:
  explicit CrashReporter(const std::filesystem::path& own);
  ~CrashReporter();

  void SetUserIdentifier(const std::string& id) { _records.Write("user", {{"user", id}}); }
  void Log(const std::string& line) { _records.Write("log", {{"text", line}}); }
  void RecordException(const std::string& name, const std::string& reason, const std::string& stack) {
    _records.Write("exception", {{"name", name}, {"reason", reason}, {"stack", stack}});
  }

  /// Returns the report of the last run's crash once, or nothing.
  std::optional<std::string> TakeLastCrash();

  /// Returns the current call stack, innermost function first, one per line. Any thread.
  static std::string Stack();

 private:
  Recorder _records;
  std::filesystem::path _crashFile;
  std::shared_ptr<LogTarget> _lastLines;
};
