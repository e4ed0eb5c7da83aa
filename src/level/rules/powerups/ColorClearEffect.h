#pragma once

#include <memory>
#include <string>

#include "level/match3/powerups/LaunchEvent.h"

/// Hits all pieces of one colour, and the neighbours of each piece that isn't a powerup. These hits have no
/// colour, so powerups that they trigger can't take one over.
class ColorClearEffect : public RuleObject, public std::enable_shared_from_this<ColorClearEffect> {
 public:
  KIND(ColorClearEffect, RuleObject)
  void DoLaunchEffect(const std::string& colorToClear, const LaunchableItemInformation& launchInfo,
                      LevelSequence& seq, LevelCommunicationAccessor& comm);
};
