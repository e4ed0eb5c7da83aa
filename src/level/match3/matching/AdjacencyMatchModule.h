#pragma once

#include "level/match3/matching/MatchCommunicator.h"

struct AdjacencySearchOptions : SearchOptions {
  /// Also matches connected pieces of the same colour outside the path.
  bool AllowsAdjacentMatchablesOutsideOfInitialInput = false;
  bool RequiresValidationOfInput = false;
  bool RequiresAllTouchable = false;
  bool EnforceMinimumInMatch = true;
};

/// Matches the path traced by the player: the specified cells, in order.
class AdjacencyMatchModule : public MatchModule {
 public:
  static constexpr size_t MinimumInMatch = 3;
  /// Requires `AdjacencySearchOptions` with a path.
  std::vector<std::shared_ptr<MatchEvent>> SearchForMatches(const ICellRelationships& board,
                                                            SearchOptions& options) override;
};
