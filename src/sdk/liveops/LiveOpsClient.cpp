#include "sdk/liveops/LiveOpsClient.h"

#include "framework/core/Json.h"
#include "framework/core/Log.h"
#include "framework/core/MapValue.h"
#include "framework/core/Text.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/Disk.h"
#include "framework/storage/OutsideFile.h"
#include "framework/threading/TaskQueue.h"

namespace {

const Logger logger("LiveOpsClient");
constexpr int PollIntervalInFrames = 60;
// Limits that spread the work over several frames, since the shared folder may contain any number of files,
// and each new message is saved separately.
constexpr int FilesListedPerFrame = 500, FilesReadPerFrame = 50, FramesBetweenMessages = 6;
constexpr size_t MaxMessageLength = 1'000, MaxVariablesLength = 1'000'000;

/// Empty if there is no text, or if it is no JSON object.
std::optional<AnyValue::Map> ParseMap(const std::filesystem::path& file,
                                      const std::optional<std::string>& text) {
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
  const AnyValue::Map memory =
      ParseMap(_memoryFile, TextResources::ReadFile(_memoryFile)).value_or(AnyValue::Map());
  UseVariables(MapIn(memory, "variables"));
  _delivered = MapIn(memory, "delivered");
  _answers.push_back([this] { ReadVariables(); });
  _onFrame = TaskQueue::AddEveryFrameTask([this] { OnFrame(); });
}

void LiveOpsClient::OnFrame() {
  for (const auto& answer : std::exchange(_answers, {})) answer();
  if (--_framesUntilPoll <= 0) PollMessages();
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
    // An invalid file is ignored. A missing one means that there are no variables.
    const auto values = std::filesystem::exists(file, error)
                            ? ParseMap(file, ReadOutsideFile(file, MaxVariablesLength))
                            : std::optional(AnyValue::Map());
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

/// Continues in the next frames if there is much to read.
void LiveOpsClient::PollMessages() {
  const std::filesystem::directory_iterator end;
  std::error_code error;
  if (_found.empty() && _listed == end) {
    _listed = std::filesystem::directory_iterator(_folder / "messages", error);
  }
  for (int i = 0; i < FilesListedPerFrame && _listed != end; ++i) {
    std::error_code gone;
    const std::string name = _listed->path().filename();
    const auto time = _listed->last_write_time(gone);
    const auto known = _read.find(name);
    if (!gone && (known == _read.end() || known->second != time)) _found.emplace(name, time);
    _listed.increment(error);
  }
  if (_listed != end) return;
  _framesUntilPoll = ReadMessages();
  if (_found.empty()) _framesUntilPoll = PollIntervalInFrames;
}

/// Returns the number of frames to wait before the remaining files are read.
int LiveOpsClient::ReadMessages() {
  for (int i = 0; i < FilesReadPerFrame && !_found.empty(); ++i) {
    const auto [name, time] = *_found.begin();
    const auto text = ReadOutsideFile(_folder / "messages" / name, MaxMessageLength);
    const AnyValue* known = _delivered.Find(name);
    const bool isNew = text && !(known && TextOf(*known) == *text);
    if (isNew && (!OnMessage || !OnMessage(*text))) {
      _found.clear();
      break;
    }
    _found.erase(name);
    _read[name] = time;
    if (isNew) {
      _delivered.Set(name, *text);
      Keep();
      return FramesBetweenMessages;
    }
  }
  return 0;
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
