#pragma once

#include <deque>
#include <optional>
#include <vector>

#include "level/match3/lifecycle/CustomEventFacilitatorMechanic.h"

/// Sent to one kind of element at a time when the board has settled after a move.
class PostResponseEvent : public BoardEvent {
 public:
  KIND(PostResponseEvent, BoardEvent)
};

/// Each call triggers the next kind of element that reacts, in order of priority. `Clean` starts over.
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

  /// Classes of cell elements and board elements, by priority.
  std::vector<const Kind*> PriorityQueueOfObjects;
  std::vector<const Kind*> ObjectsThatAreIgnoredDuringBoosterMoves;
  /// Classes that haven't been called since the last `Clean`. Not set before the first call.
  std::optional<std::deque<const Kind*>> ActivationQueue;

 private:
  const Kind* _activeType = nullptr;
};
