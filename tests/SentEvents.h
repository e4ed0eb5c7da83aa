#pragma once

#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Services.h"

/// Notes the analytics events that are sent while it lives: those with the given keys.
class SentEvents {
 public:
  explicit SentEvents(const std::vector<std::string>& keys)
      : _service(Routing(keys), std::vector<std::shared_ptr<IAnalyticsEventProvider>>{_provider}) {}

  const std::vector<AnalyticsInput>& All() const { return _provider->Inputs; }
  std::vector<std::string> Keys() const {
    std::vector<std::string> keys;
    for (const AnalyticsInput& input : All()) keys.push_back(input.EventKey);
    return keys;
  }

 private:
  struct Provider : IAnalyticsEventProvider {
    std::vector<AnalyticsInput> Inputs;
    std::string GetId() const override { return "test"; }
    void Send(const std::string&, const AnalyticsParameters&, double, const AnalyticsInput& input) override {
      Inputs.push_back(input);
    }
  };
  static AnalyticsEventServiceProfile Routing(const std::vector<std::string>& keys) {
    AnalyticsEventServiceProfile routing;
    for (const std::string& key : keys) {
      routing.EventKeys.Set(key, key);
      routing.EventRules[key].EnabledProviders = {"test"};
    }
    return routing;
  }

  std::shared_ptr<Provider> _provider = std::make_shared<Provider>();
  Provided<AnalyticsEventService> _service;
};
