#pragma once

#include "level/match3/packages/MatchThreeUpdatePackageConvertor.h"

/// Also knows the packages of this game's rules.
class KQUpdatePackageConvertor : public MatchThreeUpdatePackageConvertor {
 public:
  KQUpdatePackageConvertor();
};
