/*
 * Answers whether elements fall between two positions, and carries these edge rules along when a
 * board profile is described or copied.
 */
#include "level/match3/board/EdgeRules.h"

#include <algorithm>

bool EdgeRules::DoesFallBetween(CellPosition one, CellPosition two) const {
  return std::any_of(FallThroughEdges.begin(), FallThroughEdges.end(), [&](const FallThrough& edge) {
    // The size check comes first because an edge is a list of any length, and indexing a shorter
    // one would be undefined.
    return edge.size() == 2 && ((edge[0] == one && edge[1] == two) || (edge[0] == two && edge[1] == one));
  });
}

void MatchThreeBoardProfile::Describe(Fields& fields) {
  BoardProfile::Describe(fields);
  fields("Edges", Edges);
}

std::shared_ptr<BoardProfile> MatchThreeBoardProfile::Copy() const {
  std::shared_ptr<BoardProfile> copy = BoardProfile::Copy();
  // Both profiles share one rules object, which is constant.
  static_cast<MatchThreeBoardProfile&>(*copy).Edges = Edges;
  return copy;
}

void EdgeRules::Describe(Fields& fields) {
  fields("FallThroughEdges", FallThroughEdges);
}

std::shared_ptr<BoardProfile> MatchThreeBoardProfile::Make() const {
  return std::make_shared<MatchThreeBoardProfile>();
}
