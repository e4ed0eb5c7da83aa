#pragma once

#include "level/engine/session/LevelMechanic.h"

/// Queues the matches created by this turn's swaps. Always returns false, so it never continues a loop.
class MoveSearchMatchMechanic : public LevelMechanic {
 public:
  KIND(MoveSearchMatchMechanic, LevelMechanic)
  MoveSearchMatchMechanic();
  bool Act() override;
};

/// Queues all matches on the board after the pieces have fallen. Throws if they never stop matching, which
/// happens if the level generates too few colours. If the goals are complete, stops searching instead, so
/// that the win still counts.
class AutoSearchMatchMechanic : public LevelMechanic {
 public:
  KIND(AutoSearchMatchMechanic, LevelMechanic)
  AutoSearchMatchMechanic();
  bool Act() override;

 private:
  /// Successful searches since the last one without a match.
  int _matchingSearches = 0;
};
