/*
 * Takes the touchable tiles found by the base class and removes those whose position is in the
 * Ignored list of the board's placement rules. The rules are looked up by a fixed link; on a board
 * without them the tiles stay as they are.
 */
#include "level/rules/session/KQSwapLevelValidationWorker.h"

#include <algorithm>

#include "framework/core/SharedKind.h"
#include "level/engine/board/BoardCommunicator.h"
#include "level/rules/elements/KQPlacementRulesBoardElement.h"

const std::string& KQSwapLevelValidationWorker::NoShuffleBoardElementLink() {
  // Built on the first call and kept until the program ends, so the returned reference stays
  // valid.
  static const std::string link = PlacementRulesBoardElement::GetElementId() + "!no-shuffle";
  return link;
}

std::shared_ptr<KQPlacementRulesBoardElement> KQSwapLevelValidationWorker::GetRules(
    const BoardLayout& board) {
  return AsShared<KQPlacementRulesBoardElement>(
      board.BoardElementAccess.GetElement(NoShuffleBoardElementLink()));
}

std::vector<Cell*> KQSwapLevelValidationWorker::FindAllShuffleAllowedTilesInCells(
    const std::vector<Cell*>& allCells) const {
  std::vector<Cell*> tiles = FindAllTouchableTilesInCells(allCells);
  if (const auto rules = GetRules(GetCommunicator<BoardCommunicator>()->Layout())) {
    std::erase_if(tiles, [&](const Cell* cell) {
      return std::ranges::find(rules->Ignored, cell->GetPosition()) != rules->Ignored.end();
    });
  }
  return tiles;
}
