#pragma once

#include <functional>

#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/UpdatePackage.h"

/// The level is lost unless the player goes on.
class LimitReachedUpdate : public UpdatePackage {
 public:
  KIND(LimitReachedUpdate, UpdatePackage)
};

class MoveUpdate : public UpdatePackage {
 public:
  KIND(MoveUpdate, UpdatePackage)
  void Describe(Fields& fields) override;

  /// The moves left.
  int Moves = 0;
};

/// Tells when the first of the session's limits is met.
class LimitCheckMechanic : public LevelMechanic {
 public:
  KIND(LimitCheckMechanic, LevelMechanic)
  bool Act() override;
  virtual void SendLimitPackage() { SendPackage(std::make_shared<LimitReachedUpdate>()); }

  std::function<void(bool isLimitMet)> RespondToLimitResultAction;
};

/// Spends one move.
class MoveLimitUpdateMechanic : public LevelMechanic {
 public:
  KIND(MoveLimitUpdateMechanic, LevelMechanic)
  MoveLimitUpdateMechanic();
  bool Act() override;
};

/// Holds the place of the time limit in a turn. Nothing drives such a limit yet: a mode with one derives
/// this.
class TimeLimitUpdateMechanic : public LevelMechanic {
 public:
  KIND(TimeLimitUpdateMechanic, LevelMechanic)
  TimeLimitUpdateMechanic();
  bool Act() override { return true; }
};
