#pragma once

#include <filesystem>
#include <string>

#include "framework/core/OrderedMap.h"
#include "framework/core/Signal.h"
#include "sdk/recorder/Recorder.h"

/// Result of sending an event to the analytics service.
enum class FlurryEventStatus {
  Failed = 0,
  Recorded = 1,
  UniqueCountExceeded = 2,
  ParamsCountExceeded = 3,
  LogCountExceeded = 4,
  LoggingDelayed = 5
};

/// Client of the analytics service. Records events on the device. A session becomes active shortly after it
/// was requested; until then events fail. Main thread only.
class AnalyticsAgent {
 public:
  using Parameters = OrderedMap<std::string, std::string>;
  static constexpr size_t MaxParameters = 10;

  explicit AnalyticsAgent(std::filesystem::path file) : _records(std::move(file)) {}
  virtual ~AnalyticsAgent() = default;

  void Init(const std::string& apiKey) { _apiKey = apiKey; }
  void OnStartSession();
  virtual bool IsSessionActive() const { return _isActive; }
  void SetLogLevel(int level) { Tell("log-level", level); }
  void SetVersionName(const std::string& version) { Tell("version", version); }
  void SetUserId(const std::string& id) { Tell("user", id); }
  void SetAge(int years) { Tell("age", years); }
  void SetGender(int8_t gender) { Tell("gender", gender); }
  virtual FlurryEventStatus LogEvent(const std::string& event, const Parameters& parameters);

 private:
  void Tell(const char* what, AnyValue value) { _records.Write(what, {{what, std::move(value)}}); }

  Recorder _records;
  std::string _apiKey;
  bool _isActive = false;
  Subscription _start;
};
