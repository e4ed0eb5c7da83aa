#pragma once

#include "level/rules/modes/FulfillOrdersSessionProfile.h"

/// A level with boxes to open, and customers.
class UnpackingSessionProfile : public FulfillOrdersSessionProfile {
 public:
  static constexpr const char* SessionId = "profile_level_unpacking";

  UnpackingSessionProfile() { Setup = std::make_shared<KQSessionSetup>(SessionId); }
};
