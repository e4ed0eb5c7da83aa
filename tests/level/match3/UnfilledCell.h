/*
 * Looks through the board for an empty cell that a piece could still reach, from a generator, from
 * above or from a neighbour diagonally above, and returns a message about the first one found.
 * Cells that hold a main piece or block falling pieces are passed over.
 */
#pragma once

#include <string>

#include "level/match3/board/MatchThreeSquareLayout.h"
#include "level/match3/cascade/CascadingElementGenerator.h"

/// Describes a cell that the cascade should have filled. Empty if there is none.
inline std::string FindUnfilledCell(const BoardLayout& layout, int height) {
  // The cast isn't checked, so the layout has to be a MatchThreeSquareLayout.
  const EdgeRules& edges = static_cast<const MatchThreeSquareLayout&>(layout).GetEdges();
  const auto falls = [](const Cell* cell) { return cell && cell->HasActiveTag<CascadableTag>(); };
  for (const Cell* cell : layout.GetAllCells()) {
    if (cell->HasElementOnLayer<MainLayer>() ||
        cell->IsBlockingTagOnLayer<CascadableTag>(MainLayer::ClassKind))
      continue;
    const CellPosition here = cell->GetPosition();
    if (cell->GetElement<CascadingElementGenerator>()) return here.ToString() + " has a generator";
    CellPosition above = here + CellPosition{1, 0};
    // Positions without a cell don't stop a fall, so the search climbs over them until it meets a
    // cell or reaches the height.
    if (edges.DoesFallBetween(here, above)) {
      while (!layout.GetCellForPosition(above) && above.A < height) above.A += 1;
    }
    if (falls(layout.GetCellForPosition(above))) return here.ToString() + " has a piece above";
    for (int side : {-1, 1}) {
      if (falls(layout.GetCellForPosition(here + CellPosition{1, side})))
        return here.ToString() + " has a piece beside";
    }
  }
  return "";
}
