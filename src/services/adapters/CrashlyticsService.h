#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/LogControl.h"
#include "framework/core/Signal.h"
#include "framework/threading/AsyncSeries.h"

class CrashReporter;

/// Reports errors that are logged, and the crash that ended the last run, without anything that names the
/// player or lets others act for him. Owned by the application context.
class CrashlyticsService : public IAsyncInitializable {
 public:
  /// In the stack of an error, the log's own functions.
  static constexpr const char* LoggingEntrypoint = "Logger::";

  explicit CrashlyticsService(std::shared_ptr<CrashReporter> reporter);
  ~CrashlyticsService() override;

  void AsyncInitialize(std::function<void()> callback) override;
  /// The service knows the player by his own id. Errors from before are reported again under it.
  void UpdateUserIdentifier();
  /// Any thread. Only errors and worse, and not those that happen on every bad connection.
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

/// What stands between two words, wherever it does, and all other places with the same text. Without an end
/// word, or when it doesn't come, the value goes on to the end of the text.
std::string ReplaceStringBetweenWords(std::string target, std::string_view startWord,
                                      std::string_view endWord, std::string_view replacement);
