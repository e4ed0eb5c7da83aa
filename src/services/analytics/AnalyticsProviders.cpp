/*
 * Forwards analytics events to four external services, each of which takes a different share of
 * what Send receives. Leanplum gets name, parameters and value, Flurry gets name and parameters as
 * text, and Kochava gets the name alone. Facebook picks its action from the key and parameters of
 * the original input instead of the routed ones. Only the Leanplum provider keeps state between
 * calls: a queue that is emptied by the service's start signal or by the next event after the
 * start.
 */
#include "services/analytics/AnalyticsProviders.h"

#include "context/KQAnalyticsOptions.h"
#include "framework/core/Log.h"
#include "framework/core/Text.h"
#include "sdk/analytics/AppEventLog.h"
#include "sdk/attribution/AttributionClient.h"
#include "services/adapters/FlurryAnalyticsService.h"
#include "services/adapters/KochavaService.h"
#include "services/adapters/LeanplumGameService.h"

using Events = KQAnalyticsEventOptions;

namespace {

const Logger kochavaLogger("KochavaEventProvider");
const Logger facebookLogger("FacebookAnalyticsEventProvider");

// Accepts a value stored as int64_t or double. A missing key and a value of another type both give
// nullopt, so the caller decides whether that means 0 or no event.
std::optional<double> NumberIn(const AnalyticsParameters& parameters, const char* key) {
  const AnyValue* value = parameters.Find(key);
  if (!value) return std::nullopt;
  if (const auto* whole = value->As<int64_t>()) return static_cast<double>(*whole);
  if (const auto* fraction = value->As<double>()) return *fraction;
  return std::nullopt;
}

}  // namespace

// The queue is declared before the subscription, so it already exists when the handler can first
// run.
LeanplumAnalyticsEventProvider::LeanplumAnalyticsEventProvider(LeanplumGameService& service)
    : _service(service), _onStarted(service.Started.Listen([this] { FlushQueue(); })) {}

void LeanplumAnalyticsEventProvider::Send(const std::string& eventName, const AnalyticsParameters& parameters,
                                          double value, const AnalyticsInput&) {
  if (!_service.HasStarted()) return _waitQueue.push_back({eventName, parameters});
  // Sends older events first, which keeps the order even if the service has started but its signal
  // hasn't reached this provider yet.
  FlushQueue();
  _service.SendEvent(eventName, parameters, value);
}

void LeanplumAnalyticsEventProvider::FlushQueue() {
  if (!_service.HasStarted()) return;
  // The exchange empties the queue before the first send, so a nested call to FlushQueue can't
  // send an event twice or disturb this loop.
  for (const Event& event : std::exchange(_waitQueue, {})) _service.SendEvent(event.Name, event.Params, 0);
}

void FlurryAnalyticsEventProvider::Send(const std::string& eventName, const AnalyticsParameters& parameters,
                                        double, const AnalyticsInput&) {
  FlurryAnalyticsService::Parameters texts;
  for (const auto& [key, value] : parameters) texts.Set(key, TextOf(value));
  _service.LogEvent(eventName, texts);
}

void KochavaEventProvider::Send(const std::string& eventName, const AnalyticsParameters&, double,
                                const AnalyticsInput&) {
  kochavaLogger.Debug("Sending Event to Kochava: {0}", eventName);
  // A failure here costs only this event: it is logged, and the caller carries on.
  try {
    _service.Client().SendEvent(eventName);
  } catch (const std::exception& error) {
    kochavaLogger.Error("Kochava error: {0}", error.what());
  }
}

void FacebookAnalyticsEventProvider::Send(const std::string& eventName, const AnalyticsParameters&, double,
                                          const AnalyticsInput& input) {
  // The cases below compare the original key, because eventName is the name sent to the service
  // and can differ from it. Keys without a case send nothing.
  const std::string& key = input.EventKey;
  facebookLogger.Debug("Sending Event to FB: {0}", key);
  const double price = NumberIn(input.Parameters, KQAnalyticsParameterOptions::PurchasePrice).value_or(0);
  if (key == Events::FirstDay || key == Events::SeventhDay) {
    _log->LogAppEvent(eventName);
  } else if (key == Events::PurchaseCoinsClickItem) {
    const double count = NumberIn(input.Parameters, BaseAnalytics::Parameters::Quantity).value_or(0);
    _log->LogAppEvent("fb_mobile_initiated_checkout", price,
                      {{"fb_num_items", static_cast<int64_t>(count)},
                       {"fb_content_type", "coins"},
                       {"fb_currency", "USD"}});
  } else if (key == Events::PurchasedConfirmed) {
    _log->LogPurchase(price, "USD");
  } else if (key == Events::SpendAll) {
    const auto coins = NumberIn(input.Parameters, KQAnalyticsParameterOptions::SpendCoinsAmount);
    // Without an amount there is no event, whereas a missing price above is sent as 0.
    if (coins) _log->LogAppEvent("fb_mobile_spent_credits", *coins, {{"fb_content_type", "coins"}});
  } else if (key == Events::RatedHigh || key == Events::RatedLow) {
    // The scale has a maximum of 1: a high rating is sent as 1 and a low one as 0.
    _log->LogAppEvent("fb_mobile_rate", key == Events::RatedHigh ? 1.0 : 0.0, {{"fb_max_rating_value", 1}});
  }
}
