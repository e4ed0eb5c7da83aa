#pragma once

#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/UpdatePackage.h"

/// Reports that a board event is being handled. Packages for the event's effects are nested in this one.
class BoardEventUpdatePackage : public UpdatePackage {
 public:
  KIND(BoardEventUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  std::string BoardEventId;
};

/// Handles the oldest waiting board event: reports, scores and executes it. One event per call.
class ReactToEventMechanic : public LevelMechanic {
 public:
  KIND(ReactToEventMechanic, LevelMechanic)
  ReactToEventMechanic();
  bool Act() override;
};
