#pragma once

#include "level/rules/modes/FulfillOrdersSessionProfile.h"

/// A level with harvest collectors, zones and customers.
class HarvestModeSessionProfile : public FulfillOrdersSessionProfile {
 public:
  static constexpr const char* SessionId = "profile_level_harvest";

  HarvestModeSessionProfile() { Setup = std::make_shared<KQSessionSetup>(SessionId, true); }
  void Describe(Fields& fields) override;
  void ReplaceDataWithProfile(const LevelProfile& other) override;

  /// Number of collectors to deliver. Below 1: all collectors on the board.
  int OverrideCustomerAmount = 0;
};
