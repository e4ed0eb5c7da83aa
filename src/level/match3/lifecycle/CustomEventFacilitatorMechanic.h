#pragma once

#include <memory>

#include "level/engine/session/BoardEvent.h"
#include "level/engine/session/LevelMechanic.h"

class BoardElement;
class CellElement;

/// Sends an event to all elements of the board that react to it. The event isn't queued.
class EventFacilitatorMechanic : public LevelMechanic {
 public:
  KIND(EventFacilitatorMechanic, LevelMechanic)
  EventFacilitatorMechanic();
  /// Returns whether any element reacted.
  bool Act() override;
  virtual std::shared_ptr<BoardEvent> MakeEvent() const = 0;
  virtual bool CanCellElementReactToEvent(CellElement& element, const BoardEvent& boardEvent,
                                          LevelSequence* seq);
  virtual bool CanBoardElementReactToEvent(BoardElement& element, const BoardEvent& boardEvent,
                                           LevelCommunicationAccessor& comm, LevelSequence* seq);
};

/// Sends events of class T. Subclass it to give the mechanic a name.
template <class T>
class CustomEventFacilitatorMechanic : public EventFacilitatorMechanic {
 public:
  std::shared_ptr<BoardEvent> MakeEvent() const override { return std::make_shared<T>(); }
};
