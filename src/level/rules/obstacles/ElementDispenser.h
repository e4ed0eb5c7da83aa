#pragma once

#include "level/match3/elements/MatchThreeElement.h"
#include "level/match3/powerups/LaunchEvent.h"

/// Fills with hits, then throws new elements onto the board. Not built yet: abstract, and no board can hold
/// one.
class ElementDispenser : public MatchThreeElement, public ILaunchable {
 public:
  KIND(ElementDispenser, MatchThreeElement)
};
