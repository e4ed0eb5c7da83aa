/*
 * Writes the session start after a delay of 0.1 seconds and accepts events only from then on;
 * earlier ones return a failure and aren't recorded.
 */
#include "sdk/analytics/AnalyticsAgent.h"

#include "framework/threading/TaskQueue.h"

void AnalyticsAgent::OnStartSession() {
  _start = TaskQueue::AddDelayedAction(
      [this] {
        Tell("session", _apiKey);
        _isActive = true;
      },
      0.1f);
}

FlurryEventStatus AnalyticsAgent::LogEvent(const std::string& event, const Parameters& parameters) {
  if (!_isActive) return FlurryEventStatus::Failed;
  // Ten are accepted; with eleven the whole event is dropped.
  if (parameters.size() > MaxParameters) return FlurryEventStatus::ParamsCountExceeded;
  AnyValue::Map values;
  for (const auto& [key, value] : parameters) values.Set(key, value);
  _records.Write("event", {{"event", event}, {"parameters", values}});
  return FlurryEventStatus::Recorded;
}
