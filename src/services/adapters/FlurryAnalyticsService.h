#pragma once

#include <deque>
#include <memory>
#include <string>

#include "framework/core/Signal.h"
#include "framework/threading/AsyncSeries.h"
#include "sdk/analytics/AnalyticsAgent.h"

enum class FlurryLogLevel { None = 0, CriticalOnly = 1, Debug = 2, All = 3 };
enum class FlurryGender { None = 0, Male = 1, Female = 2 };

/// The game's side of the analytics service. Events wait here until the service has a session and knows the
/// player, and go out in their order. Owned by the application context. Main thread.
class FlurryAnalyticsService : public IAsyncInitializable {
 public:
  using Parameters = AnalyticsAgent::Parameters;

  explicit FlurryAnalyticsService(std::shared_ptr<AnalyticsAgent> agent) : _agent(std::move(agent)) {}

  void AsyncInitialize(std::function<void()> callback) override;
  void StartSession(const std::string& androidKey);
  /// Again whenever the player may be another one.
  void SetUserID();

  /// Only the first ten parameters count. What can't be sent now waits, and is answered as failed.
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
