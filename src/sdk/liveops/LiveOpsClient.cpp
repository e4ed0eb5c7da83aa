/*
 * Keeps the game's variables and messages in step with the live-ops service, and records what the
 * game reports. `Start` loads the memory file, asks for variables and begins the frame task.
 * `OnFrame` alternates between two jobs: it polls while nothing is waiting, otherwise it hands one
 * waiting message to `OnMessage`. Accepted messages and received variables go back to the memory
 * file through `Keep`, so that the next run knows them.
 */
#include "sdk/liveops/LiveOpsClient.h"

#include "framework/core/Json.h"
#include "framework/core/Log.h"
#include "framework/core/MapValue.h"
#include "framework/core/Text.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/Disk.h"
#include "framework/threading/TaskQueue.h"
#include "framework/values/TimeUtils.h"

namespace {

const Logger logger("LiveOpsClient");
// While the service isn't available, and while `OnMessage` rejects a message, the next attempt comes sooner.
constexpr int FramesBetweenPolls = 600, FramesBetweenTries = 60;
/// Spreads the work, since each new message is saved separately.
constexpr int FramesBetweenMessages = 6;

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
  // A missing key gives an empty map, so the first run needs no special case.
  return map ? *map : AnyValue::Map();
}

}  // namespace

LiveOpsClient::LiveOpsClient(OnlineStore& store, const std::filesystem::path& own)
    : OnlineClient(store), _memoryFile(own / "live-ops.json"), _records(own / "live-ops.jsonl") {}

void LiveOpsClient::Start(const std::string& userId, const AnyValue::Map& attributes) {
  _userId = userId;
  _records.Write("start", {{"app", _credentials.AppId},
                           {"development", _credentials.IsDevelopment},
                           {"version", _appVersion},
                           {"device", _deviceId},
                           {"user", userId},
                           {"attributes", attributes}});
  const AnyValue::Map memory =
      ParseMap(_memoryFile, TextResources::ReadFile(_memoryFile)).value_or(AnyValue::Map());
  // The remembered values apply until the service answers. `_delivered` must be loaded before the
  // first poll, or old messages would be delivered again.
  UseVariables(MapIn(memory, "variables"));
  _delivered = MapIn(memory, "delivered");
  ForceContentUpdate(nullptr);
  // From here on messages are expected, and none has been confirmed as complete yet.
  _completeUntil = 0;
  _onFrame = TaskQueue::AddEveryFrameTask([this] { OnFrame(); });
}

void LiveOpsClient::ForceContentUpdate(std::function<void()> done) {
  Ask("LiveOpsVariables", {}, [this, done = std::move(done)](const OnlineAnswer<AnyValue::Map>& answer) {
    // After a failure the current variables stay, but the signal and `done` follow in either case,
    // so nobody waits forever.
    if (answer) {
      UseVariables(MapIn(answer.Value, "variables"));
      Keep();
    } else if (answer.Outcome == OnlineOutcome::Refused) {
      // The operator's file has a mistake.
      logger.Warn("no new variables: {0}", answer.Error);
    } else {
      logger.Info("no new variables: {0}", answer.Error);
    }
    VariablesChangedAndNoDownloadsPending();
    if (done) done();
  });
}

void LiveOpsClient::UseVariables(const AnyValue::Map& values) {
  // Goes through the defined names only. With "a" and "b" defined and only "a" and "c" sent, "b"
  // becomes empty and "c" is ignored.
  for (auto& [name, value] : _variables) {
    const AnyValue* sent = values.Find(name);
    value = sent ? TextOf(*sent) : "";
  }
}

void LiveOpsClient::OnFrame() {
  // The counter starts at 0, so the first frame already passes.
  if (--_framesUntilPoll > 0) return;
  if (!_waiting.empty()) {
    _framesUntilPoll = DeliverMessage();
  } else if (Store().IsAvailable()) {
    // Set before the request, because the answer may shorten the wait to 0.
    _framesUntilPoll = FramesBetweenPolls;
    PollMessages();
  } else {
    _framesUntilPoll = FramesBetweenTries;
    // Until the store has tried to connect, it isn't known whether messages are to be expected, so
    // the time stands still.
    if (Store().HasTried()) _completeUntil = TimeUtils::GetTimeNowInMilliseconds();
  }
}

void LiveOpsClient::PollMessages() {
  // Taken before the request, since the answer may lack messages that appear while it is under
  // way.
  const int64_t now = TimeUtils::GetTimeNowInMilliseconds();
  Ask("LiveOpsMessages", {{"known", _version}}, [this, now](const OnlineAnswer<AnyValue::Map>& answer) {
    if (const auto* messages = FindIn<AnyValue::Map>(answer.Value, "messages")) {
      _version = TextIn(answer.Value, "version");
      for (const auto& [name, message] : *messages) {
        const std::string text = TextOf(message);
        const AnyValue* known = _delivered.Find(DeliveryOf(name));
        // Compares the text as well as the name, so an edited message is delivered again.
        if (!known || TextOf(*known) != text) _waiting[name] = text;
      }
    }
    // The time advances only when a poll leaves nothing to deliver. After the last waiting message
    // it therefore takes one more poll, 6 frames later.
    if (_waiting.empty()) {
      _completeUntil = now;
    } else {
      _framesUntilPoll = 0;
    }
  });
}

int LiveOpsClient::DeliverMessage() {
  // A copy, because `erase` below destroys the entry. Messages go out in the order of their names.
  const auto [name, text] = *_waiting.begin();
  // A rejected message stays first and holds up the others until it is accepted.
  if (!OnMessage || !OnMessage(text)) return FramesBetweenTries;
  // Remembered only after `OnMessage` has accepted it. If the game ends in between, the message
  // comes again instead of getting lost.
  _delivered.Set(DeliveryOf(name), text);
  _waiting.erase(name);
  Keep();
  return FramesBetweenMessages;
}

void LiveOpsClient::Keep() {
  if (Recorder::IsSilenced) return;
  AnyValue::Map variables;
  for (const auto& [name, value] : _variables) {
    // Empty values needn't be stored, since `UseVariables` makes missing ones empty.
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
  // The same id again changes nothing. `_delivered` is kept even for a new player, because its
  // keys contain the user: after switching from A to B and back, A doesn't get the old messages
  // again.
  if (std::exchange(_userId, id) == id) return;
  // Requests all messages again, since this player may have received others than the previous one.
  _version.clear();
  _waiting.clear();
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
