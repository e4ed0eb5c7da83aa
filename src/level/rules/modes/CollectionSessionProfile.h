#pragma once

#include "level/match3/stages/Customer.h"
#include "level/rules/session/KQSessionProfile.h"

/// A level with one collector.
class CollectionSessionProfile : public KQSessionProfile {
 public:
  static constexpr const char* SessionId = "profile_level_collection";

  CollectionSessionProfile() { Setup = std::make_shared<KQSessionSetup>(SessionId); }
  void Describe(Fields& fields) override;
  void ReplaceDataWithProfile(const LevelProfile& other) override;

  /// Only the name is used.
  std::shared_ptr<const OrderingCustomerProfile> Customer = std::make_shared<OrderingCustomerProfile>();
  /// Below 1: everything on the board.
  int OverridingCustomerAmount = 0;
};
