#pragma once

#include "level/rules/boosters/BoosterUnlockRequirementsAccessor.h"

class PlayerManager;

/// Provides the player's progress for the locks of boosters:
/// `PlayerBoosterProgress progress(player); BoosterUnlockRequirementsAccessor locks(progress);`
class PlayerBoosterProgress : public IBoosterUnlockProgress {
 public:
  /// player must outlive this object.
  explicit PlayerBoosterProgress(const PlayerManager& player) : _player(player) {}

  int GetLevelUnlockForBooster(const std::string& boosterId) const override;
  std::string GetAnalyticsNumberForHighestAchievedNode() const override;
  bool KnowsPlace(const BoosterLevelPlace& place) const override;

 private:
  const PlayerManager& _player;
};
