/*
 * Builds an analytics service from the routing file in the source folder, with one provider that
 * checks events instead of delivering them. For each parameter of an event that reaches it, the
 * provider looks up the event's rules and the list of parameter keys, and a missing entry fails
 * the running test. Profile, provider and service live as long as the object.
 */
#pragma once

#include <gtest/gtest.h>

#include "framework/analytics/AnalyticsEventService.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/resources/TextResources.h"

/// Sends the events of a test by the shipped routing, and fails for each parameter that nobody gets.
class RoutedEvents {
 public:
  // Members are initialised in the order of their declaration, so `_routing` and `_watch` must
  // stay declared before `_service`, which takes both.
  RoutedEvents() : _service(*_routing, {_watch}) {}

 private:
  static AnalyticsEventServiceProfile Read() {
    const auto text = TextResources::ReadFile(GAME_SOURCE_FOLDER "/data/LiveOps/AnalyticsEventService.json");
    return *ProfileParser::ImportProfile<AnalyticsEventServiceProfile>(text.value());
  }
  struct Watch : IAnalyticsEventProvider {
    explicit Watch(const AnalyticsEventServiceProfile& routing) : Routing(routing) {}
    std::string GetId() const override { return "leanplum"; }
    void Send(const std::string&, const AnalyticsParameters&, double, const AnalyticsInput& input) override {
      const auto* rules = Routing.GetRulesOfEvent(input.EventKey);
      for (const auto& [key, value] : input.Parameters) {
        EXPECT_TRUE(rules->EnabledParametersWithProviders.Contains(key) &&
                    Routing.ParameterKeys.Contains(key))
            << input.EventKey << " sends \"" << key << "\" to nobody";
      }
    }
    // Refers to the profile that `_routing` owns, so the provider mustn't be used after that
    // profile is gone.
    const AnalyticsEventServiceProfile& Routing;
  };

  const std::shared_ptr<const AnalyticsEventServiceProfile> _routing =
      std::make_shared<const AnalyticsEventServiceProfile>(Read());
  const std::shared_ptr<Watch> _watch = std::make_shared<Watch>(*_routing);
  AnalyticsEventService _service;
};
