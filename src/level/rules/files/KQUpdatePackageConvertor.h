#pragma once

#include "level/match3/packages/MatchThreeUpdatePackageConvertor.h"

/// Adds the packages of this game's rules.
class KQUpdatePackageConvertor : public MatchThreeUpdatePackageConvertor {
 public:
  KQUpdatePackageConvertor();
};
