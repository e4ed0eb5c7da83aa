#pragma once

#include "level/rules/boosters/BoosterUnlockRequirementsAccessor.h"

class PlayerManager;

/// Answers the boosters' locks for the player and the map that is played:
/// `PlayerBoosterProgress progress(player); BoosterUnlockRequirementsAccessor locks(progress);`
class PlayerBoosterProgress : public IBoosterUnlockProgress {
 public:
  /// The player must outlive it.
  explicit PlayerBoosterProgress(const PlayerManager& player) : _player(player) {}

  int GetLevelUnlockForBooster(const std::string& boosterId) const override;
  std::string GetAnalyticsNumberForHighestAchievedNode() const override;
  bool KnowsPlace(const BoosterLevelPlace& place) const override;

 private:
  const PlayerManager& _player;
};
