#pragma once

#include <string>
#include <vector>

#include "framework/core/Fields.h"

/// Providers that receive an event, and for each parameter the providers that receive it.
class AnalyticsEventRulesProfile : public Describable {
 public:
  std::vector<std::string> EnabledProviders;
  OrderedMap<std::string, std::vector<std::string>> EnabledParametersWithProviders;

  void Describe(Fields& fields) override;
};

/// Routing of all analytics events: the rules, and the names under which providers receive events and
/// parameters. Events without a name or rules aren't sent.
class AnalyticsEventServiceProfile : public Describable {
 public:
  OrderedMap<std::string, std::string> EventKeys;
  OrderedMap<std::string, std::string> ParameterKeys;
  OrderedMap<std::string, AnalyticsEventRulesProfile> EventRules;

  void Describe(Fields& fields) override;
  std::string GetNameOfEvent(const std::string& key) const { return EventKeys.Get(key); }
  std::string GetNameOfParameter(const std::string& key) const { return ParameterKeys.Get(key); }
  const AnalyticsEventRulesProfile* GetRulesOfEvent(const std::string& key) const {
    return EventRules.Find(key);
  }
};
