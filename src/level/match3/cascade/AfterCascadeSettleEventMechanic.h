#pragma once

#include "level/match3/lifecycle/CustomEventFacilitatorMechanic.h"

/// Sent to the whole board when its pieces have come to rest.
class CascadeSettleResponseEvent : public BoardEvent {
 public:
  KIND(CascadeSettleResponseEvent, BoardEvent)
};

class AfterCascadeSettleEventMechanic : public CustomEventFacilitatorMechanic<CascadeSettleResponseEvent> {
 public:
  KIND(AfterCascadeSettleEventMechanic, EventFacilitatorMechanic)
  /// Always returns false: some elements react every time, which would keep the surrounding loop running.
  bool Act() override {
    CustomEventFacilitatorMechanic::Act();
    return false;
  }
};
