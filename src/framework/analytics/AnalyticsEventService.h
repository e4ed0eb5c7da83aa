#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include "framework/analytics/AnalyticsEventServiceProfile.h"
#include "framework/analytics/BaseAnalytics.h"

using AnalyticsParameters = AnyValue::Map;

/// An event as sent by the game.
struct AnalyticsInput {
  std::string EventKey;
  AnalyticsParameters Parameters;
};

/// Receives analytics events on the main thread.
class IAnalyticsEventProvider {
 public:
  virtual ~IAnalyticsEventProvider() = default;
  virtual std::string GetId() const = 0;
  /// The names of the event and its parameters come from the routing profile. The value is 0 if the event has
  /// none.
  virtual void Send(const std::string& eventName, const AnalyticsParameters& parameters, double value,
                    const AnalyticsInput& originalInput) = 0;
};

/// Routes events to the providers according to its profile. Any thread can send events; providers are called
/// on the main thread. Owned by the application context for the whole run.
class AnalyticsEventService {
 public:
  using Input = AnalyticsInput;

  /// Throws if two providers have the same id.
  AnalyticsEventService(AnalyticsEventServiceProfile profile,
                        const std::vector<std::shared_ptr<IAnalyticsEventProvider>>& providers);
  virtual ~AnalyticsEventService();

  /// Uses the shared instance; without one the event is dropped. Adds missing standard parameters to the map.
  static void Send(const std::string& eventKey, AnalyticsParameters& dataKeys);
  static void Send(const std::string& eventKey, AnalyticsParameters&& dataKeys = {}) {
    Send(eventKey, dataKeys);
  }

  std::shared_ptr<IAnalyticsEventProvider> GetProvider(const std::string& key) const {
    return _providers.Get(key);
  }
  const AnalyticsEventServiceProfile& Profile() const { return _profile; }

  std::atomic<bool> ShouldLogMissingParametersOnEvents = false;
  std::atomic<bool> ShouldLogSendingOfEventsToProviders = false;

 protected:
  /// Returns the parameters that every event has. Called on the sending thread.
  virtual AnalyticsParameters EnsureStandardParametersAreIncluded() { return {}; }

 private:
  void SendInternal(const std::string& eventKey, AnalyticsParameters& dataKeys);

  const AnalyticsEventServiceProfile _profile;
  OrderedMap<std::string, std::shared_ptr<IAnalyticsEventProvider>> _providers;
};
