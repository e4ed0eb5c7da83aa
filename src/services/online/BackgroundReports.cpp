/*
 * Empties two queues in the account data, one of replays and one of client logs, by means of two
 * timers that send at most one entry per tick. The public send methods only append, so reports can
 * be made before anybody is logged in and wait until `CanSend` allows them. An entry leaves its
 * queue before its request is sent, so a failed request loses the report instead of repeating it.
 */
#include "services/online/BackgroundReports.h"

#include "context/Debugging.h"
#include "framework/core/Json.h"
#include "framework/core/Log.h"
#include "framework/profiles/JsonHelper.h"
#include "meta/account/AccountManager.h"
#include "meta/player/PlayerData.h"
#include "services/online/GSTypedRequestExt.h"
#include "services/online/GameSparksService.h"
#include "services/online/LogEventRequests.h"

namespace {

const Logger logger("BackgroundReports");

using Debugging = KQConstants::Debugging;
using DataMap = AnyValue::Map;

constexpr int SecondsBetweenReports = 2;

// If the queue doesn't take the event, only a warning is logged. Warnings are below the level that
// `GameSparksLogger` reports, so a full log queue doesn't produce further entries for itself.
template <class T>
void Enqueue(GameSparksEventQueue<T>& queue, T event) {
  if (!queue.Enqueue(std::move(event))) logger.Warn("gamesparks queue is full (limit=100)");
}

}  // namespace

// The options are read once here, so a later change neither starts nor stops a timer. Without its
// timer, a queue still accepts entries but isn't emptied.
void BackgroundReports::Start() {
  if (!Debugging::IsUsingPersistantOption(Debugging::DisableInstantReplays)) {
    _replayTimer.emplace(SecondsBetweenReports, [this] { ProcessNextReplay(); });
  }
  if (!Debugging::IsUsingPersistantOption(Debugging::DisableClientLogsToGS)) {
    _logTimer.emplace(SecondsBetweenReports, [this] { ProcessNextLog(); });
  }
}

void BackgroundReports::SendInstantReplay(const ReplayLocationProfile& level, const std::string& replay) {
  Enqueue(_account.AccountData.InstantReplayQueue, {level, replay});
}

void BackgroundReports::SendClientLog(const GamesparksPayload& payload) {
  Enqueue(_account.AccountData.ClientLogQueue, {payload});
}

bool BackgroundReports::CanSend() const {
  // After a log-in to another account, the reports belong to the previous player until the player is
  // switched.
  return _session.Available() && _session.IsLoggedIn() &&
         _account.PlayerData->gameSparksId == _session.UserId();
}

void BackgroundReports::ProcessNextReplay() {
  std::vector<InstantReplay>& queue = _account.AccountData.InstantReplayQueue.Queue;
  // While sending isn't possible, the entry stays at the front, and the next tick tries again.
  if (queue.empty() || !CanSend()) return;
  const InstantReplay next = std::move(queue.front());
  queue.erase(queue.begin());
  logger.Debug("sending instant replay");
  // The level is written as JSON and parsed again to get the `AnyValue` that the request needs. A
  // replay without a level sends an empty value.
  const AnyValue level = next.Level ? ParseJson(JsonHelper::SerializeObject(*next.Level)) : AnyValue();
  GSTypedRequestExt::SafeSend(LogEventRequest_AddToCollectionEvent()
                                  .Set_Collection("playerReplayLog")
                                  .Set_Data(next.Replay)
                                  .Set_OptionalKey(DataMap{{"object", level}}));
}

void BackgroundReports::ProcessNextLog() {
  std::vector<ClientLogEvent>& queue = _account.AccountData.ClientLogQueue.Queue;
  if (queue.empty() || !CanSend()) return;
  // Must come before the erasure, which destroys the front entry.
  const std::string payload = JsonHelper::SerializeObject(queue.front().Payload);
  queue.erase(queue.begin());
  logger.Debug("sending ClientLogEvent payload={0}", payload);
  // Sent with its own error handler: reporting an error of this request would cause an endless loop.
  GSTypedRequestExt::SafeSend(LogEventRequest_ClientLogEvent().Set_payload(ParseJson(payload)), nullptr,
                              [](const BackEndResponse& response) {
                                logger.Warn("an error wasn't reported: {}", response.ErrorText());
                              });
}
