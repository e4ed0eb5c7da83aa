#pragma once

#include "level/rules/session/KQSessionProfile.h"

/// A level in which a truck has to reach a house.
class TruckinSessionProfile : public KQSessionProfile {
 public:
  static constexpr const char* SessionId = "profile_level_truckin";

  TruckinSessionProfile() { Setup = std::make_shared<KQSessionSetup>(SessionId); }
};
