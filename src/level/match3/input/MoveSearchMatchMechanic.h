#pragma once

#include "level/engine/session/LevelMechanic.h"

/// Queues the matches that the turn's swaps made. Never keeps a loop running.
class MoveSearchMatchMechanic : public LevelMechanic {
 public:
  KIND(MoveSearchMatchMechanic, LevelMechanic)
  MoveSearchMatchMechanic();
  bool Act() override;
};

/// Queues the matches anywhere on the board, once the pieces have fallen.
class AutoSearchMatchMechanic : public LevelMechanic {
 public:
  KIND(AutoSearchMatchMechanic, LevelMechanic)
  AutoSearchMatchMechanic();
  bool Act() override;
};
