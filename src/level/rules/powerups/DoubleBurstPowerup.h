#pragma once

#include "level/match3/powerups/Powerup.h"

/// Clears the cells around it, twice.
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

  /// How many rings of cells.
  int DepthOfClear = 1;
  /// The other double burst, from a combination of two until the burst that shows it.
  CellElementPtr TemporaryComboElement;
};

/// Two double bursts together: bursts of twice the depth, around the first one.
class DoubleBurstEffect : public ILaunchable {
 public:
  void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                      LevelCommunicationAccessor& comm) override;
};
