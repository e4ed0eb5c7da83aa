/*
 * Sends log lines as JSON to a collector, one request at a time. `LogglyTarget` adds the stack and
 * puts each line into a queue, from any thread; a task in each frame takes the oldest line and
 * posts it once the previous request has been answered.
 */
#include "services/adapters/LogglyTarget.h"

#include "context/DeviceInfo.h"
#include "framework/core/Json.h"
#include "framework/core/Services.h"
#include "framework/network/HttpClient.h"
#include "framework/threading/TaskQueue.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "sdk/crash/CrashReporter.h"
#include "services/adapters/ServiceKeys.h"

LogglyBehaviour::LogglyBehaviour(std::shared_ptr<HttpClient> http)
    : _http(std::move(http)), _onFrame(TaskQueue::AddEveryFrameTask([this] { SendNext(); })) {}

void LogglyBehaviour::Log(Line line) {
  std::lock_guard lock(_lock);
  _queue.push_back(std::move(line));
}

void LogglyBehaviour::SendNext() {
  if (_isSending) return;
  Line line;
  {
    // The lock covers only the queue, so threads that log don't wait while the JSON is built and
    // sent.
    std::lock_guard lock(_lock);
    if (_queue.empty()) return;
    line = std::move(_queue.front());
    _queue.pop_front();
  }
  _isSending = true;
  _http->Send({.Url = ServiceKeys::LogCollector,
               .Method = "POST",
               .Headers = {{"content-type", "application/json"}},
               .Body = ToJson(line)},
              [this, life = std::weak_ptr(_life)](const HttpResponse&) {
                // The response can arrive after this object is destroyed. `_life` has then
                // expired, and the member must not be touched. The result isn't examined, so a
                // failed line isn't repeated.
                if (!life.expired()) _isSending = false;
              });
}

std::string LogglyBehaviour::ToJson(const Line& line) {
  AnyValue::Map data{{"message", line.Message},
                     {"level", line.Level},
                     {"stack", line.Stack},
                     {"version", DeviceInfo::GetVersion()}};
  // Lines can be logged while there is no player manager; they are sent without the ids.
  if (const auto* manager = Services::Get<PlayerManager>()) {
    const PlayerData& player = manager->PlayerData();
    if (player.gameSparksId) data.Set("gamesparksId", *player.gameSparksId);
    if (player.QuillbayId) data.Set("quillbayId", *player.QuillbayId);
  }
  data.Set("serverEnvironment", NameOf(DeviceInfo::GetServerEnvironment()));
  return WriteJson(AnyValue(std::move(data)));
}

void LogglyTarget::Write(LogLevel level, const std::string& logger, std::string_view text) {
  // Indexed by the level's number, so the names must stay in the order of `LogLevel`.
  static constexpr const char* levels[] = {"Trace", "Debug", "Info", "Warn", "Error", "Fatal", "Off"};
  if (!Enabled) return;
  _loggly->Log({logger + '|' + std::string(text), levels[static_cast<int>(level)], CrashReporter::Stack()});
}
