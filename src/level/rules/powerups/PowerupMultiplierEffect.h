#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/match3/powerups/Powerup.h"

class MatchThreeBoardCommunicator;
class PowerupCommunicator;

/// Combination of a colour clear or colour changer with a line clear or double burst: plain pieces of the
/// affected colours become powerups of the partner's kind and are triggered.
class PowerupMultiplierEffect : public RuleObject, public ILaunchable {
 public:
  KIND(PowerupMultiplierEffect, RuleObject)
  /// The multiplier affects whole colours. The partner determines the kind of the new powerups.
  struct Identity {
    std::shared_ptr<Powerup> Multiplier;
    std::shared_ptr<Powerup> Partner;
  };

  void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                      LevelCommunicationAccessor& comm) override;

  static Identity DeterminePowerupIdentity(const ComboSwapEvent& combo);
  /// Returns the cells with powerups or plain pieces in one of the colours, and the cells with other elements
  /// in the partner's colour.
  static std::vector<Cell*> FindCellsWithMatchablePhysicalElementsOfColors(
      const MatchThreeBoardCommunicator& board, const std::vector<std::string>& colors,
      const std::string& partnerColor);
  static std::shared_ptr<Powerup> CreateAppropriatePowerup(const PowerupCommunicator& powerups,
                                                           const Identity& identity);
};
