#pragma once

#include <deque>
#include <optional>
#include <vector>

#include "level/match3/lifecycle/CustomEventFacilitatorMechanic.h"

/// Offered once the board has settled after a move, to one kind of element at a time.
class PostResponseEvent : public BoardEvent {
 public:
  KIND(PostResponseEvent, BoardEvent)
};

/// Each call lets the next kind of element react that wants to, in the order of priority. The turn's clean-up
/// starts the list anew.
class SinglePostEventsOnBoardMechanic : public CustomEventFacilitatorMechanic<PostResponseEvent> {
 public:
  KIND(SinglePostEventsOnBoardMechanic, EventFacilitatorMechanic)
  SinglePostEventsOnBoardMechanic();
  bool Act() override;
  void Clean() override;
  bool CanCellElementReactToEvent(CellElement& element, const BoardEvent& boardEvent,
                                  LevelSequence* seq) override;
  bool CanBoardElementReactToEvent(BoardElement& element, const BoardEvent& boardEvent,
                                   LevelCommunicationAccessor& comm, LevelSequence* seq) override;
  virtual bool ShouldSkipDuringBoosterMove(const Kind& type) const;

  /// Classes of cell elements and of board-wide elements, the first to react first.
  std::vector<const Kind*> PriorityQueueOfObjects;
  std::vector<const Kind*> ObjectsThatAreIgnoredDuringBoosterMoves;
  /// Who is still to be asked this turn; none before the first call.
  std::optional<std::deque<const Kind*>> ActivationQueue;

 private:
  const Kind* _activeType = nullptr;
};
