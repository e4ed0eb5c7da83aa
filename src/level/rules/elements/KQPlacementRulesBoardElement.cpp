/*
 * Decides which placement tiers a rules element allows, from words in its id, and ranks candidate
 * cells for new elements.
 */
#include "level/rules/elements/KQPlacementRulesBoardElement.h"

#include "level/match3/elements/Tile.h"
#include "level/match3/powerups/Powerup.h"

// The first match wins, so an id with both "shuffle" and "tutorial" gives Ignored.
std::vector<PlacementRulesBoardElement::Tiers> KQPlacementRulesBoardElement::GetTiersAllowed() const {
  if (IsNoShuffle()) return {Tiers::Ignored};
  if (IsTutorial()) return {Tiers::Guaranteed};
  if (IsPushPop()) return {Tiers::Ignored};
  return PlacementRulesBoardElement::GetTiersAllowed();
}

// Input order is kept within each group. The powerup test comes first, so a cell with a powerup is
// not also listed as a tile.
std::vector<Cell*> KQPlacementRulesBoardElement::ArrangeLocationsByPriority(
    const std::vector<Cell*>& candidates) {
  std::vector<Cell*> arranged;
  std::vector<Cell*> powerups;
  std::vector<Cell*> free;
  for (Cell* cell : candidates) {
    if (cell->GetElement<Powerup>()) {
      powerups.push_back(cell);
    } else if (cell->GetElement<Tile>()) {
      arranged.push_back(cell);
    } else if (!cell->HasElementOnLayer<MainLayer>() &&
               !cell->IsBlockingTagOnLayer<ClearableTag>(MainLayer::ClassKind)) {
      free.push_back(cell);
    }
  }
  arranged.insert(arranged.end(), powerups.begin(), powerups.end());
  arranged.insert(arranged.end(), free.begin(), free.end());
  return arranged;
}
