/*
 * Offers the event to one kind of element at a time: `Act` takes kinds from the front of a queue
 * until the base class reports a reaction. The kind being tried is kept in `_activeType`, and the
 * two reaction checks let only elements of that kind through. The queue outlives the call, so the
 * next `Act` goes on with the kinds that are left, and `Clean` has to run before a new round can
 * start.
 */
#include "level/match3/lifecycle/SinglePostEventsOnBoardMechanic.h"

#include <algorithm>

#include "level/engine/board/BoardElement.h"
#include "level/engine/board/CellElement.h"
#include "level/engine/session/ScoreModule.h"
#include "level/match3/boosters/Booster.h"

SinglePostEventsOnBoardMechanic::SinglePostEventsOnBoardMechanic() {
  AddRequiredCommunicator<BoosterCommunicator>();
  AddRequiredCommunicator<ScoreCommunicator>();
}

bool SinglePostEventsOnBoardMechanic::Act() {
  // An empty queue still counts as set, so it isn't filled again until `Clean` resets it.
  if (!ActivationQueue) ActivationQueue.emplace(PriorityQueueOfObjects.begin(), PriorityQueueOfObjects.end());
  while (!ActivationQueue->empty()) {
    _activeType = ActivationQueue->front();
    // Removed before it is tried, so a kind gets one turn even if it reacts. With A, B and C
    // queued and only B reacting, the first call returns true at B; the second tries C and returns
    // false.
    ActivationQueue->pop_front();
    if (!ShouldSkipDuringBoosterMove(*_activeType) && EventFacilitatorMechanic::Act()) return true;
  }
  return false;
}

void SinglePostEventsOnBoardMechanic::Clean() {
  ActivationQueue.reset();
  _activeType = nullptr;
}

bool SinglePostEventsOnBoardMechanic::ShouldSkipDuringBoosterMove(const Kind& type) const {
  const auto& ignored = ObjectsThatAreIgnoredDuringBoosterMoves;
  // Kinds are compared by address here, so the list has to hold the very same `Kind` object.
  return std::find(ignored.begin(), ignored.end(), &type) != ignored.end() &&
         GetCommunicator<BoosterCommunicator>()->UsedMidGameBoosterThisTurn;
}

bool SinglePostEventsOnBoardMechanic::CanCellElementReactToEvent(CellElement& element,
                                                                 const BoardEvent& boardEvent,
                                                                 LevelSequence* seq) {
  return _activeType && element.GetKind().Is(*_activeType) &&
         EventFacilitatorMechanic::CanCellElementReactToEvent(element, boardEvent, seq);
}

bool SinglePostEventsOnBoardMechanic::CanBoardElementReactToEvent(BoardElement& element,
                                                                  const BoardEvent& boardEvent,
                                                                  LevelCommunicationAccessor& comm,
                                                                  LevelSequence* seq) {
  return _activeType && element.GetKind().Is(*_activeType) &&
         EventFacilitatorMechanic::CanBoardElementReactToEvent(element, boardEvent, comm, seq);
}
