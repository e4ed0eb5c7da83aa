#pragma once

#include <memory>

#include "level/engine/board/Cell.h"
#include "level/match3/elements/MatchableTag.h"

class ElementClear;
class MatchThreeBoardCommunicator;
class SwapEvent;

/// The base of every element of a match-three board.
class MatchThreeElement : public CellElement {
 public:
  KIND(MatchThreeElement, CellElement)
  std::shared_ptr<CellElement> Copy() const override;
  /// A swap with the other element that does something of its own; none for plain pieces.
  virtual std::shared_ptr<SwapEvent> DoesControlSwapEffectWithElement(Cell* cellOfOtherElement,
                                                                      CellElement* element) {
    return nullptr;
  }
  /// Removes the element from its cell and records that.
  virtual std::shared_ptr<ElementClear> Clear(LevelCommunicationAccessor& comm, LevelSequence* seq,
                                              const std::shared_ptr<BoardEvent>& referenceEvent);
  virtual bool AllowElementsToQueueForClear() const { return false; }
  /// Takes an element that is formed here once this one clears; says whether it did.
  virtual bool AddElementWaitingForFormation(const CellElementPtr& element);

  /// The tick of the last move; the newest element of a match decides where its powerup forms.
  int MovementTick = -1;
  CellElementPtr ToBeFormedOnClear;

 protected:
  /// The event is a hit that gets to this element: nothing above shields it.
  bool IsReachedBy(const BoardEvent& boardEvent, bool reactsToAdjacentHits) const;
  /// Queues the clear and announces it below its event; the package's id becomes the clear's.
  static void ReportClear(const std::shared_ptr<ElementClear>& clear, MatchThreeBoardCommunicator& board,
                          LevelSequence& seq);
};
