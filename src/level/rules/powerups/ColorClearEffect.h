#pragma once

#include <memory>
#include <string>

#include "level/match3/powerups/LaunchEvent.h"

/// Hits all pieces of one colour, and the neighbours of those that aren't powerups. The effect itself is the
/// cause of the hits. It has no colour that triggered powerups could take over.
class ColorClearEffect : public RuleObject, public std::enable_shared_from_this<ColorClearEffect> {
 public:
  KIND(ColorClearEffect, RuleObject)
  void DoLaunchEffect(const std::string& colorToClear, const LaunchableItemInformation& launchInfo,
                      LevelSequence& seq, LevelCommunicationAccessor& comm);
};
