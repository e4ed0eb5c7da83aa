/*
 * Throws `std::invalid_argument` for an example element that isn't a `MatchThreeElement`, and
 * otherwise does nothing.
 */
#include "level/match3/board/MatchThreeBoardFactory.h"

#include "level/match3/elements/MatchThreeElement.h"

void MatchThreeCellElementFactory::CheckExample(const CellElement& example) const {
  if (!As<MatchThreeElement>(&example)) {
    throw std::invalid_argument("All elements must be of type MatchThreeElement");
  }
}
