/*
 * Copies the customer and the amount on top of the base profile's data. The customer object is
 * shared, not cloned, and a level of another type changes neither field.
 */
#include "level/rules/modes/CollectionSessionProfile.h"

void CollectionSessionProfile::Describe(Fields& fields) {
  KQSessionProfile::Describe(fields);
  fields("Customer", Customer);
  fields("OverridingCustomerAmount", OverridingCustomerAmount);
}

void CollectionSessionProfile::ReplaceDataWithProfile(const LevelProfile& other) {
  KQSessionProfile::ReplaceDataWithProfile(other);
  if (const auto* level = dynamic_cast<const CollectionSessionProfile*>(&other)) {
    Customer = level->Customer;
    OverridingCustomerAmount = level->OverridingCustomerAmount;
  }
}
