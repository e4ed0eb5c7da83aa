#pragma once

#include <functional>

#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/UpdatePackage.h"

/// A limit is reached. The level is lost unless the player continues.
class LimitReachedUpdate : public UpdatePackage {
 public:
  KIND(LimitReachedUpdate, UpdatePackage)
};

class MoveUpdate : public UpdatePackage {
 public:
  KIND(MoveUpdate, UpdatePackage)
  void Describe(Fields& fields) override;

  /// Remaining moves.
  int Moves = 0;
};

/// Sends an update if any limit of the session is reached.
class LimitCheckMechanic : public LevelMechanic {
 public:
  KIND(LimitCheckMechanic, LevelMechanic)
  bool Act() override;
  virtual void SendLimitPackage() { SendPackage(std::make_shared<LimitReachedUpdate>()); }

  std::function<void(bool isLimitMet)> RespondToLimitResultAction;
};

/// Removes one move, unless the move is free.
class MoveLimitUpdateMechanic : public LevelMechanic {
 public:
  KIND(MoveLimitUpdateMechanic, LevelMechanic)
  MoveLimitUpdateMechanic();
  bool Act() override;
};

/// Does nothing. Modes with a time limit can override `Act` to update it.
class TimeLimitUpdateMechanic : public LevelMechanic {
 public:
  KIND(TimeLimitUpdateMechanic, LevelMechanic)
  TimeLimitUpdateMechanic();
  bool Act() override { return true; }
};
