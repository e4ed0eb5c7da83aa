#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/match3/powerups/Powerup.h"

class MatchThreeBoardCommunicator;
class PowerupCommunicator;

/// A colour clear or a colour changer together with a smaller powerup: every piece of the colour becomes such
/// a powerup and launches.
class PowerupMultiplierEffect : public RuleObject, public ILaunchable {
 public:
  KIND(PowerupMultiplierEffect, RuleObject)
  /// The one that multiplies, and the one that is multiplied.
  struct Identity {
    std::shared_ptr<Powerup> Multiplier;
    std::shared_ptr<Powerup> Partner;
  };

  void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                      LevelCommunicationAccessor& comm) override;

  static Identity DeterminePowerupIdentity(const ComboSwapEvent& combo);
  /// Powerups and plain pieces of any of the colours, other elements only of the partner's.
  static std::vector<Cell*> FindCellsWithMatchablePhysicalElementsOfColors(
      const MatchThreeBoardCommunicator& board, const std::vector<std::string>& colors,
      const std::string& partnerColor);
  static std::shared_ptr<Powerup> CreateAppropriatePowerup(const PowerupCommunicator& powerups,
                                                           const Identity& identity);
};
