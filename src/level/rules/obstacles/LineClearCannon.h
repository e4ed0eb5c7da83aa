#pragma once

#include "level/match3/elements/MatchThreeElement.h"
#include "level/match3/powerups/LaunchEvent.h"

/// Collects cleared pieces of one kind, then clears a line. Not built yet: abstract, and no board can hold
/// one.
class LineClearCannon : public MatchThreeElement, public ILaunchable {
 public:
  KIND(LineClearCannon, MatchThreeElement)
};
