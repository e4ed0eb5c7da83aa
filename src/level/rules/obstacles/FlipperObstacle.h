#pragma once

#include "level/match3/elements/MatchThreeElement.h"

/// Not built yet: abstract, and no board can hold one.
class FlipperObstacle : public MatchThreeElement {
 public:
  KIND(FlipperObstacle, MatchThreeElement)
};
