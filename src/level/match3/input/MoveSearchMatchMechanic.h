#pragma once

#include "level/engine/session/LevelMechanic.h"

/// Queues the matches created by this turn's swaps. Always returns false, so it never continues a loop.
class MoveSearchMatchMechanic : public LevelMechanic {
 public:
  KIND(MoveSearchMatchMechanic, LevelMechanic)
  MoveSearchMatchMechanic();
  bool Act() override;
};

/// Queues all matches on the board after the pieces have fallen.
class AutoSearchMatchMechanic : public LevelMechanic {
 public:
  KIND(AutoSearchMatchMechanic, LevelMechanic)
  AutoSearchMatchMechanic();
  bool Act() override;
};
