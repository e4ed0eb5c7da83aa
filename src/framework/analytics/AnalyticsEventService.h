#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include "framework/analytics/AnalyticsEventServiceProfile.h"
#include "framework/analytics/BaseAnalytics.h"

using AnalyticsParameters = AnyValue::Map;

/// An event as the game raised it.
struct AnalyticsInput {
  std::string EventKey;
  AnalyticsParameters Parameters;
};

/// Somebody who receives analytics events; called on the main thread.
class IAnalyticsEventProvider {
 public:
  virtual ~IAnalyticsEventProvider() = default;
  virtual std::string GetId() const = 0;
  /// The name and the parameters are those of the routing profile; the value is 0 unless the event has one.
  virtual void Send(const std::string& eventName, const AnalyticsParameters& parameters, double value,
                    const AnalyticsInput& originalInput) = 0;
};

/// Routes events to the providers as its profile says. Events may be raised on any thread; what providers get
/// is worked out there and handed over on the main thread. Owned by the application context, for the whole
/// run.
class AnalyticsEventService {
 public:
  using Input = AnalyticsInput;

  /// Becomes the instance. Throws when two providers have the same id.
  AnalyticsEventService(AnalyticsEventServiceProfile profile,
                        const std::vector<std::shared_ptr<IAnalyticsEventProvider>>& providers);
  virtual ~AnalyticsEventService();

  /// Through the instance; without one the event is dropped. The map gains the standard parameters that it
  /// lacks.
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
  /// What goes with every event. Called on the threads that send.
  virtual AnalyticsParameters EnsureStandardParametersAreIncluded() { return {}; }

 private:
  void SendInternal(const std::string& eventKey, AnalyticsParameters& dataKeys);

  const AnalyticsEventServiceProfile _profile;
  OrderedMap<std::string, std::shared_ptr<IAnalyticsEventProvider>> _providers;
};
