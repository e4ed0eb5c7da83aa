#pragma once

#include <memory>

#include "level/engine/session/BoardEvent.h"
#include "level/engine/session/LevelMechanic.h"

class BoardElement;
class CellElement;

/// Announces a moment of the turn to the whole board: makes an event and lets every element that wants to
/// react to it. The event itself is never queued.
class EventFacilitatorMechanic : public LevelMechanic {
 public:
  KIND(EventFacilitatorMechanic, LevelMechanic)
  EventFacilitatorMechanic();
  /// Says whether anyone reacted.
  bool Act() override;
  virtual std::shared_ptr<BoardEvent> MakeEvent() const = 0;
  virtual bool CanCellElementReactToEvent(CellElement& element, const BoardEvent& boardEvent,
                                          LevelSequence* seq);
  virtual bool CanBoardElementReactToEvent(BoardElement& element, const BoardEvent& boardEvent,
                                           LevelCommunicationAccessor& comm, LevelSequence* seq);
};

/// The one for events of class T. Derive it to give the mechanic its name.
template <class T>
class CustomEventFacilitatorMechanic : public EventFacilitatorMechanic {
 public:
  std::shared_ptr<BoardEvent> MakeEvent() const override { return std::make_shared<T>(); }
};
