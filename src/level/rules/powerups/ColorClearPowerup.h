/*
 * Declares a powerup that clears the colour of the event that launches it, or the board's most
 * common colour if that event has none.
 */
#pragma once

#include "level/rules/powerups/WholeColorPowerup.h"

/// Clears all pieces of one colour.
class ColorClearPowerup : public WholeColorPowerup {
 public:
  CELL_ELEMENT(ColorClearPowerup, WholeColorPowerup)
  ColorClearPowerup() { AppendId("color-clear"); }
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override;
  void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                      LevelCommunicationAccessor& comm) override;
  bool ShouldBeMatchable() const override { return false; }
  // Follows the current tags, so the answer changes when a MatchableTag is added or removed.
  bool HasColor() const override { return HasTag<MatchableTag>(); }
};
