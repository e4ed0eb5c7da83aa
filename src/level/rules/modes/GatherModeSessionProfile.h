#pragma once

#include "level/rules/modes/FulfillOrdersSessionProfile.h"

/// A level with targets to gather, and customers.
class GatherModeSessionProfile : public FulfillOrdersSessionProfile {
 public:
  static constexpr const char* SessionId = "profile_level_gather";

  GatherModeSessionProfile() { Setup = std::make_shared<KQSessionSetup>(SessionId, true); }
  /// Also adds an empty drop queue if the other level has none.
  void ReplaceDataWithProfile(const LevelProfile& other) override;
};
