/*
 * Turns one event of the game into separate calls to the providers enabled in its rules.
 * `SendInternal` looks up the event's name and rules, adds the standard parameters, and picks and
 * renames the parameters per provider on the calling thread. The calls themselves are queued as
 * tasks with their own copies of the data. An event without a name or rules, and a provider that
 * isn't registered, are skipped with a debug message.
 */
#include "framework/analytics/AnalyticsEventService.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/core/Text.h"
#include "framework/threading/TaskQueue.h"

namespace {

const Logger logger("AnalyticsEventService");

/// Accepts numbers, numeric texts and booleans. Other values don't change `number`.
void ReadNumber(const AnyValue& value, double& number) {
  if (const auto* truth = value.As<bool>()) {
    number = *truth;
    return;
  }
  const std::string text = TextOf(value);
  double read = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
  // The whole text must be a number: "12.5" is taken, while "12px" stops early and leaves `number`
  // as it was.
  if (error == std::errc() && end == text.data() + text.size()) number = read;
}

/// Replaces each "{0}". Returns whether there was one.
bool FillIn(std::string& name, const std::string& value) {
  const std::string_view place = BaseAnalytics::Parameters::Variable0;
  bool isFound = false;
  // The search resumes behind the inserted value. A value that itself contains "{0}" would
  // otherwise be found again and the loop would never end.
  for (size_t at = name.find(place); at != std::string::npos; at = name.find(place, at + value.size())) {
    name.replace(at, place.size(), value);
    isFound = true;
  }
  return isFound;
}

}  // namespace

AnalyticsEventService::AnalyticsEventService(
    AnalyticsEventServiceProfile profile,
    const std::vector<std::shared_ptr<IAnalyticsEventProvider>>& providers)
    : _profile(std::move(profile)) {
  for (const auto& provider : providers) {
    if (!_providers.Add(provider->GetId(), provider)) {
      throw std::invalid_argument("two analytics providers have the id " + provider->GetId());
    }
  }
}

AnalyticsEventService::~AnalyticsEventService() = default;

void AnalyticsEventService::Send(const std::string& eventKey, AnalyticsParameters& dataKeys) {
  if (auto* service = Services::Get<AnalyticsEventService>()) {
    service->SendInternal(eventKey, dataKeys);
  } else {
    logger.Debug("Service has not been initialized.");
  }
}

void AnalyticsEventService::SendInternal(const std::string& eventKey, AnalyticsParameters& dataKeys) {
  std::string name = _profile.GetNameOfEvent(eventKey);
  const AnalyticsEventRulesProfile* rules = _profile.GetRulesOfEvent(eventKey);
  if (!rules || name.empty()) {
    logger.Debug("Event ({0}) is missing.", eventKey);
    return;
  }
  const AnalyticsParameters standard = EnsureStandardParametersAreIncluded();
  // These go into the caller's map, and so also into the copy that providers get as the original
  // input.
  for (const auto& [key, value] : standard) dataKeys.Add(key, value);
  // Copied because the caller may change its map. The providers share the copy.
  const auto input = std::make_shared<const Input>(Input{eventKey, dataKeys});

  // Standard parameters are candidates for every enabled provider. The others need the provider's
  // id in their own list of the rules.
  std::vector<std::string> candidates = standard.Keys();
  for (const auto& [key, providers] : rules->EnabledParametersWithProviders) candidates.push_back(key);

  for (const std::string& id : rules->EnabledProviders) {
    const auto provider = GetProvider(id);
    if (!provider) {
      logger.Debug("Provider ({0}) is missing.", id);
      continue;
    }
    AnalyticsParameters parameters;
    double number = 0;
    for (const std::string& key : candidates) {
      if (!standard.Contains(key)) {
        // `Find` can't return null here, because a key that isn't standard was taken from this
        // very map.
        const auto& receivers = *rules->EnabledParametersWithProviders.Find(key);
        if (std::ranges::find(receivers, id) == receivers.end()) continue;
      }
      const AnyValue* value = dataKeys.Find(key);
      if (!value && ShouldLogMissingParametersOnEvents) {
        logger.Debug("Parameter '{0}' is missing for event '{1}'.", key, eventKey);
      }
      if (!value || value->IsNone()) continue;
      if (key == BaseAnalytics::Parameters::Variable0) {
        if (!FillIn(name, TextOf(*value))) logger.Debug("Event is missing key for variable addition");
        continue;
      }
      const std::string parameter = _profile.GetNameOfParameter(key);
      if (parameter.empty()) {
        logger.Debug("Name of parameter ({0}) is missing.", key);
        continue;
      }
      parameters.Add(parameter, *value);
      if (key == BaseAnalytics::Parameters::Value) ReadNumber(*value, number);
    }
    // The task may run after this call has returned, so it captures copies and shared pointers,
    // and neither `this` nor the caller's map. The logging switch is also read now, on the sending
    // thread.
    TaskQueue::AddTask(
        [provider, name, parameters, number, input, isLogged = ShouldLogSendingOfEventsToProviders.load()] {
          if (isLogged) logger.Trace("Sending to Provider {0}", provider->GetId());
          provider->Send(name, parameters, number, *input);
        });
  }
}
