#pragma once

#include <memory>

#include "level/engine/board/Cell.h"
#include "level/match3/elements/MatchableTag.h"

class ElementClear;
class MatchThreeBoardCommunicator;
class SwapEvent;

/// Base of all elements of match-three boards.
class MatchThreeElement : public CellElement {
 public:
  KIND(MatchThreeElement, CellElement)
  std::shared_ptr<CellElement> Copy() const override;
  /// Returns the special effect of a swap with the other element, or null.
  virtual std::shared_ptr<SwapEvent> DoesControlSwapEffectWithElement(Cell* cellOfOtherElement,
                                                                      CellElement* element) {
    return nullptr;
  }
  /// Removes the element from its cell and returns a record of the clear.
  virtual std::shared_ptr<ElementClear> Clear(LevelCommunicationAccessor& comm, LevelSequence* seq,
                                              const std::shared_ptr<BoardEvent>& referenceEvent);
  virtual bool AllowElementsToQueueForClear() const { return false; }
  /// Queues an element that appears when this one is cleared. Returns false if this one doesn't allow that.
  virtual bool AddElementWaitingForFormation(const CellElementPtr& element);

  /// Tick of the last move or of the generation. Determines where a match forms its powerup.
  int MovementTick = -1;
  CellElementPtr ToBeFormedOnClear;

 protected:
  /// Returns whether the event is a hit that reaches this element. Elements above it may block hits.
  bool IsReachedBy(const BoardEvent& boardEvent, bool reactsToAdjacentHits) const;
  /// Queues the clear and sends a package for it, as a child of its event's package. The clear gets the id of
  /// the new package.
  static void ReportClear(const std::shared_ptr<ElementClear>& clear, MatchThreeBoardCommunicator& board,
                          LevelSequence& seq);
};
