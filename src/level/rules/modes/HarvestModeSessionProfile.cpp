/*
 * Adds the override amount to what the order profile describes and copies.
 */
#include "level/rules/modes/HarvestModeSessionProfile.h"

void HarvestModeSessionProfile::Describe(Fields& fields) {
  FulfillOrdersSessionProfile::Describe(fields);
  fields("OverrideCustomerAmount", OverrideCustomerAmount);
}

void HarvestModeSessionProfile::ReplaceDataWithProfile(const LevelProfile& other) {
  FulfillOrdersSessionProfile::ReplaceDataWithProfile(other);
  // Copying from a plain order level still takes its customers but leaves the amount as it was.
  if (const auto* harvest = dynamic_cast<const HarvestModeSessionProfile*>(&other))
    OverrideCustomerAmount = harvest->OverrideCustomerAmount;
}
