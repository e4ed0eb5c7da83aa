#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/LogControl.h"
#include "framework/core/Signal.h"
#include "framework/threading/AsyncSeries.h"

class CrashReporter;

/// Reports logged errors and the crash of the previous run. Removes the player's `QuillbayId` and some other
/// personal values from the texts. Owned by the application context.
class CrashlyticsService : public IAsyncInitializable {
 public:
  /// Prefix of the log's own functions in a stack.
  static constexpr const char* LoggingEntrypoint = "Logger::";

  explicit CrashlyticsService(std::shared_ptr<CrashReporter> reporter);
  ~CrashlyticsService() override;

  void AsyncInitialize(std::function<void()> callback) override;
  /// Sets the player's id for later reports. When it becomes known, errors reported without an id are sent
  /// again.
  void UpdateUserIdentifier();
  /// Any thread. Ignores levels below error, and expected errors (`IgnoredErrorConfiguration`).
  void Log(LogLevel level, const std::string& text, const std::string& stackTrace);

  std::string RemoveUniqueIds(std::string text) const;
  static std::string RemoveLoggingLines(const std::string& stackTrace);

 private:
  struct ExceptionData {
    std::string Type, Message, Stack;
  };
  void Report(const ExceptionData& error);
  void ReportLastCrash();

  std::shared_ptr<CrashReporter> _reporter;
  std::shared_ptr<LogTarget> _target;
  std::vector<ExceptionData> _errorsSentWithoutIdentifier;
  std::string _lastQuillbayId;
  Subscription _onPlayerChanged;
};

/// Replaces the text between the two words. If it has more than three characters, its other occurrences are
/// replaced, too. Without an end word, the rest of the text is replaced.
std::string ReplaceStringBetweenWords(std::string target, std::string_view startWord,
                                      std::string_view endWord, std::string_view replacement);
