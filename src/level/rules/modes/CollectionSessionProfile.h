#pragma once

#include "level/match3/stages/Customer.h"
#include "level/rules/session/KQSessionProfile.h"

/// A level with a single customer who collects elements of one kind.
class CollectionSessionProfile : public KQSessionProfile {
 public:
  static constexpr const char* SessionId = "profile_level_collection";

  CollectionSessionProfile() { Setup = std::make_shared<KQSessionSetup>(SessionId); }
  void Describe(Fields& fields) override;
  void ReplaceDataWithProfile(const LevelProfile& other) override;

  /// Only the name is used.
  std::shared_ptr<const OrderingCustomerProfile> Customer = std::make_shared<OrderingCustomerProfile>();
  /// Number of requested elements. Below 1: all on the board.
  int OverridingCustomerAmount = 0;
};
