#pragma once

#include "level/match3/lifecycle/CustomEventFacilitatorMechanic.h"

/// Offered to the whole board once its pieces have come to rest.
class CascadeSettleResponseEvent : public BoardEvent {
 public:
  KIND(CascadeSettleResponseEvent, BoardEvent)
};

class AfterCascadeSettleEventMechanic : public CustomEventFacilitatorMechanic<CascadeSettleResponseEvent> {
 public:
  KIND(AfterCascadeSettleEventMechanic, EventFacilitatorMechanic)
  /// Never counts as having done something, or the loop around it would not end.
  bool Act() override {
    CustomEventFacilitatorMechanic::Act();
    return false;
  }
};
