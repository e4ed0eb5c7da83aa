#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/match3/boosters/Booster.h"
#include "level/match3/input/LevelMoveValidationWorker.h"
#include "level/match3/powerups/Powerup.h"

class IElementCreator;
class PlacementRulesBoardElement;

/// Adds a powerup to the board, at the start or when the player continues after running out of moves.
/// Subclasses choose the powerup.
class PowerupCreatorBooster : public Booster {
 public:
  KIND(PowerupCreatorBooster, Booster)
  PowerupCreatorBooster();
  /// Unique id of the placement rules for boosters.
  static const std::string& BoardElementLink();

  virtual std::shared_ptr<Powerup> CreatePowerup(IElementCreator& creator) const { return nullptr; }
  virtual std::shared_ptr<PlacementRulesBoardElement> GetRules(const BoardLayout& board) const;
  bool Use(Time activationTime, const MidGameBoosterActivationInformation* input,
           LevelCommunicationAccessor& comm, LevelWorkerAccessor& work, LevelSequence* sequence,
           const std::string& referenceId) override;

 private:
  bool PlaceOnFinishedBoard(BoardLayout& board, LevelSequence& sequence) const;
  ReplacementSet::ReplacementResults FindCellToReplaceWithPowerup(
      const BoardLayout& board, const Powerup& sample, const std::vector<Cell*>& invalidCells) const;
};
