#pragma once

#include <functional>

#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/UpdatePackage.h"

/// The level is lost unless the player continues.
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

/// Uses up one move.
class MoveLimitUpdateMechanic : public LevelMechanic {
 public:
  KIND(MoveLimitUpdateMechanic, LevelMechanic)
  MoveLimitUpdateMechanic();
  bool Act() override;
};

/// Marks where a turn updates the time limit. Does nothing by default; a mode with a time limit overrides it.
class TimeLimitUpdateMechanic : public LevelMechanic {
 public:
  KIND(TimeLimitUpdateMechanic, LevelMechanic)
  TimeLimitUpdateMechanic();
  bool Act() override { return true; }
};
