#pragma once

#include "level/match3/elements/MatchThreeElement.h"

/// Brings forth something to collect with each hit. Not built yet: abstract, and no board can hold one.
class ElementFarm : public MatchThreeElement {
 public:
  KIND(ElementFarm, MatchThreeElement)
};
