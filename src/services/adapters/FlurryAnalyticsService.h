#pragma once

#include <deque>
#include <memory>
#include <string>

#include "framework/core/Signal.h"
#include "framework/threading/AsyncSeries.h"
#include "sdk/analytics/AnalyticsAgent.h"

enum class FlurryLogLevel { None = 0, CriticalOnly = 1, Debug = 2, All = 3 };
enum class FlurryGender { None = 0, Male = 1, Female = 2 };

/// Adapter to the analytics service. Queues events until the service's session is active. Owned by the
/// application context. Main thread only.
class FlurryAnalyticsService : public IAsyncInitializable {
 public:
  using Parameters = AnalyticsAgent::Parameters;

  explicit FlurryAnalyticsService(std::shared_ptr<AnalyticsAgent> agent) : _agent(std::move(agent)) {}

  void AsyncInitialize(std::function<void()> callback) override;
  void StartSession(const std::string& androidKey);
  /// Tells the service the current player's id. Called automatically when the player changes.
  void SetUserID();

  /// Only the first ten parameters are sent. Events that can't be sent yet are queued; the function then
  /// returns `Failed`.
  FlurryEventStatus LogEvent(const std::string& name, const Parameters& parameters = {});
  void LogAppVersion(const std::string& version) { _agent->SetVersionName(version); }
  void LogUserID(const std::string& id) { _agent->SetUserId(id); }
  void LogUserAge(int years) { _agent->SetAge(years); }
  void LogUserGender(FlurryGender gender);
  void SetLogLevel(FlurryLogLevel level) { _agent->SetLogLevel(static_cast<int>(level)); }

 private:
  struct Event {
    std::string Name;
    ::AnalyticsAgent::Parameters Parameters;
  };
  bool IsSessionActive() const { return _userIDHasBeenSet && _agent->IsSessionActive(); }
  void CheckForFlurryDoneSettingUp();
  void SendQueuedEvents();
  FlurryEventStatus Send(const Event& event);

  std::shared_ptr<AnalyticsAgent> _agent;
  std::deque<Event> _flurryEventQueue;
  bool _sessionWasActivated = false;
  bool _userIDHasBeenSet = false;
  std::string _userId;
  Subscription _onFrame, _onPlayerChanged;
};
