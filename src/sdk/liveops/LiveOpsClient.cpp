#include "sdk/liveops/LiveOpsClient.h"

#include <algorithm>

#include "framework/core/Json.h"
#include "framework/core/Log.h"
#include "framework/core/MapValue.h"
#include "framework/core/Text.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/Disk.h"
#include "framework/threading/TaskQueue.h"

namespace {

const Logger logger("LiveOpsClient");
constexpr int FramesBetweenLooks = 60;
constexpr uintmax_t LongestMessage = 10'000;

/// Empty when the file can't be read or holds something else.
std::optional<AnyValue::Map> ReadMap(const std::filesystem::path& file) {
  const auto text = TextResources::ReadFile(file);
  if (!text) return std::nullopt;
  try {
    const AnyValue value = ParseJson(*text);
    if (const auto* map = value.As<AnyValue::Map>()) return *map;
    logger.Warn("{0} holds no object", file.filename().string());
  } catch (const JsonError& error) {
    logger.Warn("{0}: {1}", file.filename().string(), error.what());
  }
  return std::nullopt;
}

AnyValue::Map MapIn(const AnyValue::Map& data, const char* key) {
  const auto* map = FindIn<AnyValue::Map>(data, key);
  return map ? *map : AnyValue::Map();
}

}  // namespace

LiveOpsClient::LiveOpsClient(std::filesystem::path folder, const std::filesystem::path& own)
    : _folder(std::move(folder)), _memoryFile(own / "live-ops.json"), _records(own / "live-ops.jsonl") {}

void LiveOpsClient::Start(const std::string& userId, const AnyValue::Map& attributes) {
  _records.Write("start", {{"app", _credentials.AppId},
                           {"development", _credentials.IsDevelopment},
                           {"version", _appVersion},
                           {"device", _deviceId},
                           {"user", userId},
                           {"attributes", attributes}});
  const AnyValue::Map memory = ReadMap(_memoryFile).value_or(AnyValue::Map());
  UseVariables(MapIn(memory, "variables"));
  _delivered = MapIn(memory, "delivered");
  _answers.push_back([this] { ReadVariables(); });
  _onFrame = TaskQueue::AddEveryFrameTask([this] { OnFrame(); });
}

void LiveOpsClient::OnFrame() {
  for (const auto& answer : std::exchange(_answers, {})) answer();
  if (--_framesUntilLook > 0) return;
  _framesUntilLook = FramesBetweenLooks;
  LookForMessages();
}

void LiveOpsClient::ForceContentUpdate(std::function<void()> done) {
  _answers.push_back([this, done = std::move(done)] {
    ReadVariables();
    if (done) done();
  });
}

void LiveOpsClient::ReadVariables() {
  if (std::error_code error; std::filesystem::is_directory(_folder, error)) {
    const auto file = _folder / "variables.json";
    // A broken file changes nothing; without one there is nothing to vary.
    const auto values = std::filesystem::exists(file, error) ? ReadMap(file) : std::optional(AnyValue::Map());
    if (values) {
      UseVariables(*values);
      Keep();
    }
  }
  VariablesChangedAndNoDownloadsPending();
}

void LiveOpsClient::UseVariables(const AnyValue::Map& values) {
  for (auto& [name, value] : _variables) {
    const AnyValue* sent = values.Find(name);
    value = sent ? TextOf(*sent) : "";
  }
}

void LiveOpsClient::LookForMessages() {
  std::vector<std::filesystem::path> files;
  std::error_code error;
  for (std::filesystem::directory_iterator file(_folder / "messages", error), end; !error && file != end;
       file.increment(error)) {
    if (file->is_regular_file(error) && file->file_size(error) <= LongestMessage) files.push_back(*file);
  }
  std::ranges::sort(files);
  for (const auto& file : files) {
    const std::string key = file.filename().string();
    const auto text = TextResources::ReadFile(file);
    const AnyValue* known = _delivered.Find(key);
    if (!text || (known && TextOf(*known) == *text)) continue;
    if (!OnMessage || !OnMessage(*text)) return;
    _delivered.Set(key, *text);
    Keep();
  }
}

void LiveOpsClient::Keep() {
  if (Recorder::IsSilenced) return;
  AnyValue::Map variables;
  for (const auto& [name, value] : _variables) {
    if (!value.empty()) variables.Set(name, value);
  }
  try {
    const std::string text =
        WriteJson(AnyValue(AnyValue::Map{{"variables", variables}, {"delivered", _delivered}}));
    Disk::Local()->Write(_memoryFile, Bytes(text.begin(), text.end()));
  } catch (const std::exception& problem) {
    logger.Warn("can't keep what the service sent: {0}", problem.what());
  }
}

void LiveOpsClient::SetUserId(const std::string& id) {
  _records.Write("user", {{"user", id}});
}

void LiveOpsClient::SetUserAttributes(const AnyValue::Map& attributes) {
  _records.Write("attributes", {{"attributes", attributes}});
}

void LiveOpsClient::Track(const std::string& event, double value, const AnyValue::Map& parameters) {
  _records.Write("event", {{"event", event}, {"value", value}, {"parameters", parameters}});
}

void LiveOpsClient::TrackPurchase(const Purchase& purchase) {
  _records.Write("purchase", {{"product", purchase.ProductId},
                              {"price", purchase.PriceInMicros},
                              {"currency", purchase.Currency},
                              {"data", purchase.Data},
                              {"signature", purchase.Signature}});
}
