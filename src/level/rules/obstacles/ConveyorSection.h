#pragma once

#include "level/match3/elements/MatchThreeElement.h"

// Not built yet: abstract, and no board can hold one.

/// A piece of a conveyor belt, under the pieces that it carries.
class ConveyorSection : public MatchThreeElement {
 public:
  KIND(ConveyorSection, MatchThreeElement)
};

/// Covers the end of a belt. Only to be seen.
class ConveyorHood : public MatchThreeElement {
 public:
  KIND(ConveyorHood, MatchThreeElement)
};
