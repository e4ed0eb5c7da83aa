#pragma once

#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/UpdatePackage.h"

/// Reports that a board event is being handled. What the event causes is grouped below it.
class BoardEventUpdatePackage : public UpdatePackage {
 public:
  KIND(BoardEventUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  std::string BoardEventId;
};

/// Handles the oldest waiting board event: reports it, scores it and lets it act. One event a call.
class ReactToEventMechanic : public LevelMechanic {
 public:
  KIND(ReactToEventMechanic, LevelMechanic)
  ReactToEventMechanic();
  bool Act() override;
};
