/*
 * Makes one event per Act and hands it directly to the elements that accept it, first those in
 * cells, then those of the board itself. In both rounds the receivers are picked before the first
 * of them reacts. The checks for accepting an event are virtual and ask the element by default, so
 * a subclass can change who receives it.
 */
#include "level/match3/lifecycle/CustomEventFacilitatorMechanic.h"

#include "level/engine/board/BoardCommunicator.h"

EventFacilitatorMechanic::EventFacilitatorMechanic() {
  AddRequiredCommunicator<BoardCommunicator>();
}

bool EventFacilitatorMechanic::Act() {
  const std::shared_ptr<BoardEvent> event = MakeEvent();
  const BoardCommunicator& board = *GetCommunicator<BoardCommunicator>();
  LevelCommunicationAccessor& comm = GetCommunication();

  // Cell elements are collected first, so that those created by a reaction don't receive this event.
  std::vector<CellElementPtr> cellElements;
  for (const Cell* cell : board.Layout().GetListeningCells()) {
    cell->ForEachElement([&](CellElement& element) {
      if (element.ListensToBoardEvents && CanCellElementReactToEvent(element, *event, AssociatedSequence)) {
        // The shared pointer keeps the element alive even if an earlier reaction removes it from
        // its cell; it still gets the event then.
        cellElements.push_back(element.shared_from_this());
      }
    });
  }
  for (const CellElementPtr& element : cellElements)
    element->ReactToMechanicEvent(event, comm, AssociatedSequence);

  // Picked only after the cell elements have reacted, so those reactions can affect which board
  // elements receive the event.
  std::vector<std::shared_ptr<BoardElement>> boardElements;
  for (const auto& [id, element] : board.BoardElements().GetBoardElements()) {
    if (CanBoardElementReactToEvent(*element, *event, comm, AssociatedSequence))
      boardElements.push_back(element);
  }
  for (const auto& element : boardElements) element->ReactToMechanicEvent(event, comm, AssociatedSequence);
  // Being picked counts as a reaction, whatever the element then does.
  return !cellElements.empty() || !boardElements.empty();
}

bool EventFacilitatorMechanic::CanCellElementReactToEvent(CellElement& element, const BoardEvent& boardEvent,
                                                          LevelSequence* seq) {
  return element.CanReactToMechanicEvent(boardEvent, GetCommunication(), seq);
}

bool EventFacilitatorMechanic::CanBoardElementReactToEvent(BoardElement& element,
                                                           const BoardEvent& boardEvent,
                                                           LevelCommunicationAccessor& comm,
                                                           LevelSequence* seq) {
  return element.CanReactToMechanicEvent(boardEvent, comm, seq);
}
