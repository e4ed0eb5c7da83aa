#pragma once

#include <memory>

#include "level/engine/session/UpdatePackage.h"
#include "level/match3/lifecycle/CustomEventFacilitatorMechanic.h"

/// Sent to the whole board before the first turn.
class PreGameEvent : public BoardEvent {
 public:
  KIND(PreGameEvent, BoardEvent)
};

class PreGameEventMechanic : public CustomEventFacilitatorMechanic<PreGameEvent> {
 public:
  KIND(PreGameEventMechanic, EventFacilitatorMechanic)
};

/// Sent to the whole board at the end of each turn, except the turn that ends the game.
class EndTurnEvent : public BoardEvent {
 public:
  KIND(EndTurnEvent, BoardEvent)
};

class EndTurnEventMechanic : public CustomEventFacilitatorMechanic<EndTurnEvent> {
 public:
  KIND(EndTurnEventMechanic, EventFacilitatorMechanic)
};

class EndTurnUpdate : public UpdatePackage {
 public:
  KIND(EndTurnUpdate, UpdatePackage)
};

/// Resets the state of the turn and reports its end.
class EndTurnCleanupMechanic : public LevelMechanic {
 public:
  KIND(EndTurnCleanupMechanic, LevelMechanic)
  EndTurnCleanupMechanic();
  bool Act() override;
};
