/*
 * Places a powerup either while the board is being built or on a finished board. In the first case
 * `Use` only registers a search callback and the replacement with the move validation worker; in
 * the second it swaps the element in and sends the update at once. Both ways share
 * `FindCellToReplaceWithPowerup`, which follows the board's placement rules if there are any and
 * otherwise looks for a tile.
 */
#include "level/match3/powerups/PowerupCreatorBooster.h"

#include <algorithm>

#include "framework/core/SharedKind.h"
#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelSequence.h"
#include "level/engine/session/LevelSessionRandomManager.h"
#include "level/engine/session/LevelWorkerAccessor.h"
#include "level/match3/elements/Tile.h"
#include "level/match3/hits/CrushMechanic.h"
#include "level/match3/hits/ElementFormation.h"
#include "level/match3/hits/PlacementRulesBoardElement.h"

PowerupCreatorBooster::PowerupCreatorBooster() {
  AddActivationType(Time::Pre);
  AddActivationType(Time::Post);
}

const std::string& PowerupCreatorBooster::BoardElementLink() {
  static const std::string link = PlacementRulesBoardElement::GetElementId() + "!pre-booster";
  return link;
}

// Null is a valid result and makes the search fall back to ordinary tiles.
std::shared_ptr<PlacementRulesBoardElement> PowerupCreatorBooster::GetRules(const BoardLayout& board) const {
  return AsShared<PlacementRulesBoardElement>(board.BoardElementAccess.GetElement(BoardElementLink()));
}

// `Time::Post` needs a sequence, because the change is sent through it. False means that the base
// class refused, that there is no powerup to place or, for `Time::Post`, that no cell was
// suitable. Other activation times do nothing beyond the base class.
bool PowerupCreatorBooster::Use(Time activationTime, const MidGameBoosterActivationInformation* input,
                                LevelCommunicationAccessor& comm, LevelWorkerAccessor& work,
                                LevelSequence* sequence, const std::string& referenceId) {
  if (!Booster::Use(activationTime, input, comm, work, sequence, referenceId)) return false;
  BoardLayout& board = comm.GetCommunicator<BoardCommunicator>()->Layout();
  if (activationTime == Time::Post) return PlaceOnFinishedBoard(board, *sequence);
  if (activationTime != Time::Pre) return true;

  const std::shared_ptr<Powerup> powerup = CreatePowerup(board);
  if (!powerup) return false;
  // The callback can run after this method has returned, so it holds shared pointers to the
  // booster and the powerup. The booster must therefore be owned by a `shared_ptr`.
  const auto self = std::static_pointer_cast<const PowerupCreatorBooster>(shared_from_this());
  const auto find = [self, powerup](const BoardLayout& built, const std::vector<Cell*>& chosen) {
    return self->FindCellToReplaceWithPowerup(built, *powerup, chosen);
  };
  work.GetCommunicator<LevelMoveValidationWorker>()->AddReplacementSet({find, ElementOption(*powerup)});
  return true;
}

bool PowerupCreatorBooster::PlaceOnFinishedBoard(BoardLayout& board, LevelSequence& sequence) const {
  const std::shared_ptr<Powerup> powerup = CreatePowerup(board);
  if (!powerup) return false;
  std::vector<Cell*> invalidCells;
  for (Cell* cell : board.GetAllCells()) {
    const CellElement* element = cell->GetElementOnLayer(*powerup->AllowedLayer);
    // With placement rules, the search accepts any clearable element. This stricter check keeps
    // elements other than tiles from being replaced on a finished board, while empty cells stay
    // allowed.
    if (cell->IsBlockingTagForElement<ClearableTag>(*powerup) || (element && !As<Tile>(element))) {
      invalidCells.push_back(cell);
    }
  }
  Cell* cell = FindCellToReplaceWithPowerup(board, *powerup, invalidCells).ChosenCell;
  if (!cell) return false;

  // The old element is kept after its removal because the transform package below still needs it.
  const CellElementPtr removed = cell->RemoveElement(cell->GetElementOnLayer(*powerup->AllowedLayer));
  cell->AddElement(powerup);
  if (removed) {
    sequence.SendPackage(std::make_shared<TransformElementUpdatePackage>(*removed, *powerup,
                                                                         std::optional(cell->GetPosition())),
                         "");
  } else {
    // An empty cell has nothing to transform, so the powerup is announced as newly formed.
    ElementFormation formation;
    formation.Element = powerup;
    formation.LocationToForm = cell;
    formation.SendForm(sequence);
  }
  return true;
}

// `AllowedLayer` of the sample must be set when there are rules. The second result tells whether
// rules were used, and the cell is null if none is suitable.
ReplacementSet::ReplacementResults PowerupCreatorBooster::FindCellToReplaceWithPowerup(
    const BoardLayout& board, const Powerup& sample, const std::vector<Cell*>& invalidCells) const {
  std::vector<Cell*> cells = board.GetAllCells();
  // The first suitable cell is taken, so without rules the shuffle is what makes the choice
  // random.
  LevelSessionRandomManager::Shuffle(cells);
  const std::shared_ptr<PlacementRulesBoardElement> rules = GetRules(board);
  if (rules) cells = rules->ArrangeCellsByRules(cells);
  const auto suits = [&](const Cell* cell) {
    if (std::find(invalidCells.begin(), invalidCells.end(), cell) != invalidCells.end()) return false;
    if (!rules) return cell->GetElement<Tile>() && !cell->IsBlockingTagForElement<ClearableTag>(sample);
    const CellElement* element = cell->GetElementOnLayer(*sample.AllowedLayer);
    return !element || element->HasTag<ClearableTag>();
  };
  const auto chosen = std::find_if(cells.begin(), cells.end(), suits);
  return {chosen == cells.end() ? nullptr : *chosen, rules != nullptr};
}
