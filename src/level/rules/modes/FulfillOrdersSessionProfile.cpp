/*
 * Describes and copies the customer list on top of the base profile's data.
 */
#include "level/rules/modes/FulfillOrdersSessionProfile.h"

#include "framework/profiles/WithoutNulls.h"

void FulfillOrdersSessionProfile::Describe(Fields& fields) {
  KQSessionProfile::Describe(fields);
  DescribeWithoutNulls(fields, "Customers", Customers);
}

void FulfillOrdersSessionProfile::ReplaceDataWithProfile(const LevelProfile& other) {
  KQSessionProfile::ReplaceDataWithProfile(other);
  const auto* level = dynamic_cast<const FulfillOrdersSessionProfile*>(&other);
  // Copying from itself must stop here, since clear() would empty the source too.
  if (!level || level == this) return;
  Customers.clear();
  for (const auto& customer : level->Customers) {
    // Clones each customer, so later changes to one level don't show in the other.
    Customers.push_back(std::make_shared<OrderingCustomerProfile>(*customer));
  }
}
