/*
 * Passes events and the player's id to the analytics agent and queues what can't be sent. A
 * session counts as active only when the agent says so and a user id has been set, even an empty
 * one. A task in each frame waits for this moment, then sends the version and the queue. Later, an
 * event that is sent successfully also triggers another attempt for the queue.
 */
#include "services/adapters/FlurryAnalyticsService.h"

#include "context/DeviceInfo.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/threading/TaskQueue.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "services/adapters/ServiceKeys.h"

namespace {
const Logger logger("FlurryAnalyticsService");
}

void FlurryAnalyticsService::AsyncInitialize(std::function<void()> callback) {
  StartSession(ServiceKeys::Analytics);
  _onFrame = TaskQueue::AddEveryFrameTask([this] { CheckForFlurryDoneSettingUp(); });
  SetUserID();
  _onPlayerChanged =
      Services::Need<PlayerManager>().SomethingAboutThePlayerChangedListeners.Listen([this] { SetUserID(); });
  SafeInvoke(callback);
}

void FlurryAnalyticsService::StartSession(const std::string& androidKey) {
  _agent->Init(androidKey);
  _agent->OnStartSession();
}

void FlurryAnalyticsService::SetUserID() {
  const std::string id = Services::Need<PlayerManager>().PlayerData().QuillbayId.value_or("");
  // The first call passes even if the id is empty and so equal to the initial `_userId`; it must
  // reach the agent once to let the session count as active. Later calls pass only if the id has
  // changed.
  if (std::exchange(_userIDHasBeenSet, true) && id == _userId) return;
  logger.Info("Setting Flurry User ID to QuillbayID");
  _userId = id;
  LogUserID(id);
}

void FlurryAnalyticsService::LogUserGender(FlurryGender gender) {
  _agent->SetGender(gender == FlurryGender::None ? -1 : gender == FlurryGender::Male ? 1 : 0);
}

void FlurryAnalyticsService::CheckForFlurryDoneSettingUp() {
  if (_sessionWasActivated || !IsSessionActive()) return;
  // Set before sending, so this block runs once. Events that fail here stay queued and are tried
  // again after the next successful `LogEvent`.
  _sessionWasActivated = true;
  LogAppVersion(DeviceInfo::GetVersion());
  SendQueuedEvents();
  logger.Info("Flurry is now ready - sending any queued events");
}

FlurryEventStatus FlurryAnalyticsService::LogEvent(const std::string& name, const Parameters& parameters) {
  Event event{name, {}};
  for (const auto& [key, value] : parameters) {
    // The loop stops at the agent's limit, so parameters that come later in the map's order are
    // left out.
    if (event.Parameters.size() == AnalyticsAgent::MaxParameters) break;
    event.Parameters.Set(key, value);
  }
  if (IsSessionActive()) {
    // Events that waited for the session must be sent first.
    CheckForFlurryDoneSettingUp();
    const FlurryEventStatus status = Send(event);
    // The agent has just accepted an event, so older ones left in the queue get another chance. A
    // failed event falls through to the queue instead.
    if (status != FlurryEventStatus::Failed) {
      SendQueuedEvents();
      return status;
    }
  } else {
    logger.Trace("Flurry is not ready, queuing event: {0}\n -- ", name);
  }
  _flurryEventQueue.push_back(std::move(event));
  return FlurryEventStatus::Failed;
}

void FlurryAnalyticsService::SendQueuedEvents() {
  while (IsSessionActive() && !_flurryEventQueue.empty()) {
    // An event leaves the queue only after it was sent. A failure ends the loop and keeps the
    // event at the front, so the order within the queue is preserved.
    if (Send(_flurryEventQueue.front()) == FlurryEventStatus::Failed) return;
    _flurryEventQueue.pop_front();
  }
}

FlurryEventStatus FlurryAnalyticsService::Send(const Event& event) {
  logger.Trace("Attempting to send Flurry Event: {0}\n -- ", event.Name);
  const FlurryEventStatus status = _agent->LogEvent(event.Name, event.Parameters);
  if (status == FlurryEventStatus::Failed) {
    logger.Trace("Flurry Event FAILED to send: {0}\n -- ", event.Name);
  } else {
    logger.Trace("Flurry Event sent SUCCESS: {0}\n -- ", event.Name);
  }
  return status;
}
