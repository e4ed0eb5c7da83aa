/*
 * Turns error lines of the log and the crash of the previous run into exception records for the
 * crash reporter. A log target passes errors to `Log`, which moves the work to the task queue;
 * there, ids are removed, the stack is tidied and `Report` records the result. Errors recorded
 * while the player's id is unknown are also kept, and `UpdateUserIdentifier` records them again
 * once there is an id.
 */
#include "services/adapters/CrashlyticsService.h"

#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/core/Text.h"
#include "framework/threading/TaskQueue.h"
#include "framework/values/IgnoredErrorConfiguration.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "sdk/crash/CrashReporter.h"

namespace {

const Logger logger("CrashlyticsService");
constexpr std::string_view Redacted = "[REDACTED]";

// Looks the service up for each line instead of holding a pointer to it. The shared pointer keeps
// the service alive until its `Log` returns, even if the container drops it meanwhile.
class ErrorTarget : public LogTarget {
 public:
  void Write(LogLevel level, const std::string&, std::string_view text) override {
    if (level < LogLevel::Error) return;
    // The service doesn't exist any more during the shutdown.
    if (const auto service = Services::Share<CrashlyticsService>()) {
      service->Log(level, std::string(text), CrashReporter::Stack());
    }
  }
};

std::string PlayerId() {
  return Services::Need<PlayerManager>().PlayerData().QuillbayId.value_or("");
}

// Continues behind each replacement, so a replacement that contains `what` isn't searched again.
// `what` must not be empty, as an empty text is found at every position.
void ReplaceAll(std::string& text, const std::string& what, std::string_view with) {
  for (size_t at = 0; (at = text.find(what, at)) != text.npos; at += with.size()) {
    text.replace(at, what.size(), with);
  }
}

}  // namespace

// For "player=12345 met 12345" with the words "player=" and " ", the value is "12345" at position
// 7. It is replaced there and, being longer than three characters, also at the end:
// "player=[REDACTED] met [REDACTED]".
std::string ReplaceStringBetweenWords(std::string target, std::string_view startWord,
                                      std::string_view endWord, std::string_view replacement) {
  for (size_t at = 0; (at = target.find(startWord, at)) != target.npos;) {
    at += startWord.size();
    // An end word that isn't found has the same effect as an empty one: the value reaches to the
    // end of the text.
    const size_t end = endWord.empty() ? target.npos : target.find(endWord, at);
    const std::string value = target.substr(at, end == target.npos ? end : end - at);
    // `at` is already behind the start word, so skipping still makes progress. An empty value
    // would otherwise get a replacement inserted, and a value can already be replaced because an
    // earlier one was equal to it.
    if (value.empty() || value == replacement) continue;
    target.replace(at, value.size(), replacement);
    // Short values would also match parts of other words.
    if (value.size() > 3) ReplaceAll(target, value, replacement);
  }
  return target;
}

CrashlyticsService::CrashlyticsService(std::shared_ptr<CrashReporter> reporter)
    : _reporter(std::move(reporter)), _target(std::make_shared<ErrorTarget>()) {}

CrashlyticsService::~CrashlyticsService() {
  LogControl::RemoveTarget(_target);
}

void CrashlyticsService::AsyncInitialize(std::function<void()> callback) {
  LogControl::AddTarget(_target);
  _onPlayerChanged = Services::Need<PlayerManager>().SomethingAboutThePlayerChangedListeners.Listen(
      [this] { UpdateUserIdentifier(); });
  // The id is set before the crash is reported, so that the crash is recorded under it. If there
  // is no id yet, `Report` keeps the crash for later.
  UpdateUserIdentifier();
  ReportLastCrash();
  SafeInvoke(callback);
}

void CrashlyticsService::ReportLastCrash() {
  const auto crash = _reporter->TakeLastCrash();
  if (!crash) return;
  const std::string text = RemoveUniqueIds(*crash);
  // The first line serves as the message, and the whole text as the stack. Without a line break,
  // `find` returns `npos` and the message is the whole text.
  Report({"Crash", text.substr(0, text.find('\n')), text});
}

void CrashlyticsService::UpdateUserIdentifier() {
  const std::string id = PlayerId();
  // The last id is empty at first, so nothing is sent to the reporter until a player has an id.
  if (id == _lastQuillbayId) return;
  _lastQuillbayId = id;
  _reporter->SetUserIdentifier(id);
  logger.Debug("Crashlytics UserIdentifier Updated: {0}", id);
  if (id.empty()) return;
  // The exchange empties the member before the loop. The errors go directly to the reporter, not
  // through `Report`, and each is repeated only once.
  for (const ExceptionData& error : std::exchange(_errorsSentWithoutIdentifier, {})) {
    _reporter->RecordException(error.Type, error.Message, error.Stack);
  }
}

void CrashlyticsService::Log(LogLevel level, const std::string& text, const std::string& stackTrace) {
  if (level < LogLevel::Error || IgnoredErrorConfiguration::ShouldIgnoreError(text)) return;
  // The texts are copied into the task because it runs after this call, possibly on another thread
  // than the caller's. Levels above `Error` get the type "Assert".
  TaskQueue::AddTask([this, text, stackTrace, type = level == LogLevel::Error ? "Error" : "Assert"] {
    // The service may be gone when the task runs. Only the pointer is compared here, before any
    // member is used.
    if (Services::Get<CrashlyticsService>() != this) return;
    ExceptionData error{type, RemoveUniqueIds(text), RemoveUniqueIds(stackTrace)};
    _reporter->Log(error.Message);
    // A stack in the message is reported instead of the log call's.
    const size_t stack = error.Message.find("  at ");
    // In "Failed\n  at A", the stack is found at 7: the message becomes "Failed\n" and the stack
    // keeps the full text. A text that starts with a stack isn't split, as its message would
    // become empty.
    if (stack != error.Message.npos && stack > 0) {
      error.Stack = error.Message;
      error.Message.resize(stack);
    }
    error.Stack = RemoveLoggingLines(error.Stack);
    Report(error);
  });
}

void CrashlyticsService::Report(const ExceptionData& error) {
  _reporter->RecordException(error.Type, error.Message, error.Stack);
  if (_lastQuillbayId.empty()) _errorsSentWithoutIdentifier.push_back(error);
}

std::string CrashlyticsService::RemoveUniqueIds(std::string text) const {
  // The current id is deleted wherever it occurs, before the word pairs are applied. "player="
  // followed by this id and a space then has an empty value and gets no placeholder.
  if (const std::string id = PlayerId(); !id.empty()) ReplaceAll(text, id, "");
  // Pairs of start and end word. An empty end word removes the rest of the text. After "file?sig="
  // has been handled, "?sig=" matches at the same place, but finds the placeholder and leaves it.
  static constexpr std::string_view words[][2] = {{"player=", " "},
                                                  {"\"requestId\":\"", "\""},
                                                  {"file?sig=", ""},
                                                  {"username (", ")"},
                                                  {"gameSparks.id=", ""},
                                                  {"gameSparksId=", " "},
                                                  {"GameSparksService.UserId=", " "},
                                                  {"fbtrace_id", ""},
                                                  {"?sig=", ""}};
  for (const auto& [start, end] : words) {
    text = ReplaceStringBetweenWords(std::move(text), start, end, Redacted);
  }
  return text;
}

// Drops everything up to the end of the first run of log functions.
// "Logger::Write\nLogger::Error\nGame::Tick" becomes "Game::Tick\n".
std::string CrashlyticsService::RemoveLoggingLines(const std::string& stackTrace) {
  if (stackTrace.find(LoggingEntrypoint) == stackTrace.npos) return stackTrace;
  std::vector<std::string> lines = Split(stackTrace, '\n');
  // An empty line would count as a function outside the log, and the result could be a blank
  // stack.
  std::erase(lines, "");
  const auto isOfLog = [](const std::string& line) { return line.find(LoggingEntrypoint) != line.npos; };
  const auto first = std::ranges::find_if(lines, isOfLog);
  const auto rest = std::find_if_not(first, lines.end(), isOfLog);
  // If no other functions follow, the whole stack is returned.
  if (rest == lines.end()) return stackTrace;
  std::string kept;
  for (auto line = rest; line != lines.end(); ++line) kept += *line + '\n';
  return kept;
}
