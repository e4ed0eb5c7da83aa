#pragma once

#include "level/match3/powerups/Powerup.h"

/// Clears its row or column.
class LineClearPowerup : public Powerup {
 public:
  CELL_ELEMENT(LineClearPowerup, Powerup)
  LineClearPowerup() { AppendId("line-clear"); }
  /// One variant for each colour and direction.
  std::vector<CellElementPtr> BuildAllPossibleVariants() const override;
  void LoadAllData() override;
  void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                      LevelCommunicationAccessor& comm) override;
  void LoadPowerupDirectionalEffects(int directionToUse) override;
};
