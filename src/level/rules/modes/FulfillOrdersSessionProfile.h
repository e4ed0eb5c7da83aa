/*
 * Holds the customer list of an order level, which the session turns into orders and the gather
 * and harvest profiles inherit.
 */
#pragma once

#include <memory>
#include <vector>

#include "level/match3/stages/Customer.h"
#include "level/rules/session/KQSessionProfile.h"

/// A level with customers, who arrive in the order of the list.
class FulfillOrdersSessionProfile : public KQSessionProfile, public IFulfillOrdersProfile {
 public:
  static constexpr const char* SessionId = "profile_level_fulfill-orders";

  FulfillOrdersSessionProfile() { Setup = std::make_shared<KQSessionSetup>(SessionId); }
  void Describe(Fields& fields) override;
  void ReplaceDataWithProfile(const LevelProfile& other) override;
  const std::vector<std::shared_ptr<OrderingCustomerProfile>>& GetCustomerProfiles() const override {
    return Customers;
  }

  // Must not contain nulls: the session and ReplaceDataWithProfile dereference the entries without
  // a check.
  std::vector<std::shared_ptr<OrderingCustomerProfile>> Customers;
};
