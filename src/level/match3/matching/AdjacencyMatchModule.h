#pragma once

#include "level/match3/matching/MatchCommunicator.h"

struct AdjacencySearchOptions : SearchOptions {
  /// Equal pieces that touch the path belong to the match.
  bool AllowsAdjacentMatchablesOutsideOfInitialInput = false;
  bool RequiresValidationOfInput = false;
  bool RequiresAllTouchable = false;
  bool EnforceMinimumInMatch = true;
};

/// Matches the path that the player traced: the specified cells, in their order.
class AdjacencyMatchModule : public MatchModule {
 public:
  static constexpr size_t MinimumInMatch = 3;
  /// Finds nothing without a path in `AdjacencySearchOptions`.
  std::vector<std::shared_ptr<MatchEvent>> SearchForMatches(const ICellRelationships& board,
                                                            SearchOptions& options) override;
};
