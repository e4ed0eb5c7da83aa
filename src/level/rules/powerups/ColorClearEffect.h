#pragma once

#include <memory>
#include <string>

#include "level/match3/powerups/LaunchEvent.h"

/// Strikes every piece of one colour with lightning, and with it what lies beside. It counts as the cause of
/// its hits itself, so that no colour passes on to what they set off.
class ColorClearEffect : public RuleObject, public std::enable_shared_from_this<ColorClearEffect> {
 public:
  KIND(ColorClearEffect, RuleObject)
  void DoLaunchEffect(const std::string& colorToClear, const LaunchableItemInformation& launchInfo,
                      LevelSequence& seq, LevelCommunicationAccessor& comm);
};
