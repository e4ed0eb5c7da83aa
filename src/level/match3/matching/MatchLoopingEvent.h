#pragma once

#include "level/match3/lifecycle/CustomEventFacilitatorMechanic.h"

/// Sent to the whole board repeatedly while queued events are handled.
class MatchLoopingEvent : public BoardEvent {
 public:
  KIND(MatchLoopingEvent, BoardEvent)
};

class MatchLoopingEventTriggerMechanic : public CustomEventFacilitatorMechanic<MatchLoopingEvent> {
 public:
  KIND(MatchLoopingEventTriggerMechanic, EventFacilitatorMechanic)
};
