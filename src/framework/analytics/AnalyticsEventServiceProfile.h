#pragma once

#include <string>
#include <vector>

#include "framework/core/Fields.h"

/// Which providers receive an event, in this order, and which of its parameters each of them gets.
class AnalyticsEventRulesProfile : public Describable {
 public:
  std::vector<std::string> EnabledProviders;
  OrderedMap<std::string, std::vector<std::string>> EnabledParametersWithProviders;

  void Describe(Fields& fields) override {
    fields("EnabledProviders", EnabledProviders);
    fields("EnabledParametersWithProviders", EnabledParametersWithProviders);
  }
};

/// The routing of all analytics events, as designers write it: the names that providers see, and the rules.
/// An event without a name or without rules is sent to nobody.
class AnalyticsEventServiceProfile : public Describable {
 public:
  OrderedMap<std::string, std::string> EventKeys;
  OrderedMap<std::string, std::string> ParameterKeys;
  OrderedMap<std::string, AnalyticsEventRulesProfile> EventRules;

  void Describe(Fields& fields) override {
    fields("EventKeys", EventKeys);
    fields("ParameterKeys", ParameterKeys);
    fields("EventRules", EventRules);
  }
  std::string GetNameOfEvent(const std::string& key) const { return EventKeys.Get(key); }
  std::string GetNameOfParameter(const std::string& key) const { return ParameterKeys.Get(key); }
  const AnalyticsEventRulesProfile* GetRulesOfEvent(const std::string& key) const {
    return EventRules.Find(key);
  }
};
