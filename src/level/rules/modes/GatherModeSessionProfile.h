#pragma once

#include "level/rules/modes/FulfillOrdersSessionProfile.h"

/// A level with targets to gather, and customers.
class GatherModeSessionProfile : public FulfillOrdersSessionProfile {
 public:
  static constexpr const char* SessionId = "profile_level_gather";

  GatherModeSessionProfile() { Setup = std::make_shared<KQSessionSetup>(SessionId, true); }
};
