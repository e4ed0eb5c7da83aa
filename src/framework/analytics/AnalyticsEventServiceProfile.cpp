/*
 * Names the fields of the routing profile and its rules for `Fields`, pairing each name with its
 * member.
 */
#include "framework/analytics/AnalyticsEventServiceProfile.h"

void AnalyticsEventRulesProfile::Describe(Fields& fields) {
  fields("EnabledProviders", EnabledProviders);
  fields("EnabledParametersWithProviders", EnabledParametersWithProviders);
}

void AnalyticsEventServiceProfile::Describe(Fields& fields) {
  fields("EventKeys", EventKeys);
  fields("ParameterKeys", ParameterKeys);
  fields("EventRules", EventRules);
}
