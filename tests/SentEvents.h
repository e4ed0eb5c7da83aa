/*
 * Puts an analytics service with a recording provider in place for the lifetime of the object. An
 * event that reaches the provider is first checked against the routing read from the source
 * folder, then stored if its key is wanted. Tests read the stored events in the order in which
 * they arrived, either complete or as keys.
 */
#pragma once

#include <gtest/gtest.h>

#include <algorithm>

#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Services.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/resources/TextResources.h"

/// Records the analytics events sent during its lifetime: those with the given keys, or all. Events are
/// routed as in the game, and the test fails for each parameter that no provider receives.
class SentEvents {
 public:
  // The keys are set after the service was built, because member initialisers run before this
  // body. An empty list records everything.
  explicit SentEvents(std::vector<std::string> keys = {}) { _provider->Keys = std::move(keys); }

  const std::vector<AnalyticsInput>& All() const { return _provider->Inputs; }
  std::vector<std::string> Keys() const {
    std::vector<std::string> keys;
    for (const AnalyticsInput& input : All()) keys.push_back(input.EventKey);
    return keys;
  }

 private:
  struct Provider : IAnalyticsEventProvider {
    // Its own copy of the profile, which is also handed to the service below, so both use the same
    // rules.
    AnalyticsEventServiceProfile Routing = Read();
    std::vector<std::string> Keys;
    std::vector<AnalyticsInput> Inputs;

    std::string GetId() const override { return "leanplum"; }
    void Send(const std::string&, const AnalyticsParameters&, double, const AnalyticsInput& input) override {
      for (const auto& [key, value] : input.Parameters) {
        EXPECT_TRUE(IsRouted(input.EventKey, key)) << input.EventKey << " sends \"" << key << "\" to nobody";
      }
      // The filter comes after the check, so events with other keys can still fail the test
      // although they aren't recorded.
      if (Keys.empty() || std::ranges::count(Keys, input.EventKey)) Inputs.push_back(input);
    }
    bool IsRouted(const std::string& event, const std::string& parameter) const {
      // The event's own rules must name the parameter in any case. `Variable0` needs no entry in
      // the general list of parameter keys.
      return Routing.GetRulesOfEvent(event)->EnabledParametersWithProviders.Contains(parameter) &&
             (parameter == BaseAnalytics::Parameters::Variable0 || Routing.ParameterKeys.Contains(parameter));
    }
  };
  static AnalyticsEventServiceProfile Read() {
    const auto text = TextResources::ReadFile(GAME_SOURCE_FOLDER "/data/LiveOps/AnalyticsEventService.json");
    return *ProfileParser::ImportProfile<AnalyticsEventServiceProfile>(text.value());
  }

  // Must stay declared before `_service`, whose initialiser uses the provider and its routing.
  std::shared_ptr<Provider> _provider = std::make_shared<Provider>();
  Provided<AnalyticsEventService> _service{_provider->Routing,
                                           std::vector<std::shared_ptr<IAnalyticsEventProvider>>{_provider}};
};
