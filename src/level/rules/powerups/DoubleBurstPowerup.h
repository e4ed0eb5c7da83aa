#pragma once

#include "level/match3/powerups/Powerup.h"

/// Clears the surrounding cells twice.
class DoubleBurstPowerup : public Powerup {
 public:
  CELL_ELEMENT(DoubleBurstPowerup, Powerup)
  DoubleBurstPowerup();
  CellElementPtr Copy() const override;
  void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                      LevelCommunicationAccessor& comm) override;
  void Reset() override;
  void HandleComboLaunchWithOtherPowerup(LevelCommunicationAccessor& comm, LevelSequence* seq,
                                         const std::shared_ptr<ComboSwapEvent>& combo, Powerup& powerup,
                                         bool isControlling) override;

  /// Radius in cells.
  int DepthOfClear = 1;
  /// Partner in a combination of two double bursts. Reported with the next burst, then reset.
  CellElementPtr TemporaryComboElement;
};

/// Combination of two double bursts: the dragged powerup bursts twice, each time with double the normal
/// radius.
class DoubleBurstEffect : public ILaunchable {
 public:
  void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                      LevelCommunicationAccessor& comm) override;
};
