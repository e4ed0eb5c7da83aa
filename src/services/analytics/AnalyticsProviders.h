#pragma once

#include <deque>
#include <memory>

#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Signal.h"

class AppEventLog;
class FlurryAnalyticsService;
class KochavaService;
class LeanplumGameService;

// Adapters that forward analytics events to external services. The routing profile determines the events for
// each of them.

/// Queues events until the live-ops service has started. Queued events are sent in order, but without their
/// value.
class LeanplumAnalyticsEventProvider : public IAnalyticsEventProvider {
 public:
  static constexpr const char* LP_PROVIDER_ID = "leanplum";

  /// service must outlive the provider.
  explicit LeanplumAnalyticsEventProvider(LeanplumGameService& service);
  std::string GetId() const override { return LP_PROVIDER_ID; }
  void Send(const std::string& eventName, const AnalyticsParameters& parameters, double value,
            const AnalyticsInput& originalInput) override;
  void FlushQueue();

 private:
  struct Event {
    std::string Name;
    AnalyticsParameters Params;
  };
  LeanplumGameService& _service;
  std::deque<Event> _waitQueue;
  Subscription _onStarted;
};

class FlurryAnalyticsEventProvider : public IAnalyticsEventProvider {
 public:
  static constexpr const char* FLURRY_PROVIDER_ID = "flurry";

  explicit FlurryAnalyticsEventProvider(FlurryAnalyticsService& service) : _service(service) {}
  std::string GetId() const override { return FLURRY_PROVIDER_ID; }
  void Send(const std::string& eventName, const AnalyticsParameters& parameters, double value,
            const AnalyticsInput& originalInput) override;

 private:
  FlurryAnalyticsService& _service;
};

/// Only sends the names of events.
class KochavaEventProvider : public IAnalyticsEventProvider {
 public:
  static constexpr const char* KOCHAVA_PROVIDER_ID = "kochava";

  explicit KochavaEventProvider(KochavaService& service) : _service(service) {}
  std::string GetId() const override { return KOCHAVA_PROVIDER_ID; }
  void Send(const std::string& eventName, const AnalyticsParameters& parameters, double value,
            const AnalyticsInput& originalInput) override;

 private:
  KochavaService& _service;
};

/// Sends a few events to the social network, most of them as its standard events.
class FacebookAnalyticsEventProvider : public IAnalyticsEventProvider {
 public:
  static constexpr const char* FACEBOOK_PROVIDER_ID = "facebook";

  explicit FacebookAnalyticsEventProvider(std::shared_ptr<AppEventLog> log) : _log(std::move(log)) {}
  std::string GetId() const override { return FACEBOOK_PROVIDER_ID; }
  void Send(const std::string& eventName, const AnalyticsParameters& parameters, double value,
            const AnalyticsInput& originalInput) override;

 private:
  std::shared_ptr<AppEventLog> _log;
};
