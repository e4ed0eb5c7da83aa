#pragma once

#include <memory>
#include <string>

#include "level/match3/powerups/LaunchEvent.h"

/// Hits all pieces of one colour and their neighbours with lightning. Its hits name the effect itself as
/// their cause, so the powerups that it triggers don't inherit a colour.
class ColorClearEffect : public RuleObject, public std::enable_shared_from_this<ColorClearEffect> {
 public:
  KIND(ColorClearEffect, RuleObject)
  void DoLaunchEffect(const std::string& colorToClear, const LaunchableItemInformation& launchInfo,
                      LevelSequence& seq, LevelCommunicationAccessor& comm);
};
