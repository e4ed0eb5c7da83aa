/*
 * Carries a hit from the test whether it reaches an element to the removal and its report. Clear
 * records the old state, reports it, empties the place in the cell and then queues the formation
 * of a waiting element, if there is one. The id that reporting assigns links this formation to the
 * clear.
 */
#include "level/match3/elements/MatchThreeElement.h"

#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelSequence.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/hits/ElementFormation.h"
#include "level/match3/hits/HitEvent.h"

CellElementPtr MatchThreeElement::Copy() const {
  CellElementPtr copy = CellElement::Copy();
  auto& element = static_cast<MatchThreeElement&>(*copy);
  element.MovementTick = MovementTick;
  // Copied too, so that an element and its copy don't queue the same object.
  if (ToBeFormedOnClear) element.ToBeFormedOnClear = ToBeFormedOnClear->Copy();
  return copy;
}

std::shared_ptr<ElementClear> MatchThreeElement::Clear(LevelCommunicationAccessor& comm, LevelSequence* seq,
                                                       const std::shared_ptr<BoardEvent>& referenceEvent) {
  auto& board = *comm.GetCommunicator<MatchThreeBoardCommunicator>();
  Cell& cell = *ParentCell;
  auto clear = std::make_shared<ElementClear>();
  clear->PreviousCellElement = Copy();
  // Also keeps this element alive when the cell drops its reference below.
  clear->AfterClearElement = shared_from_this();
  clear->Pos = cell.GetPosition();
  clear->OriginEvent = referenceEvent;
  // Must precede the formation, which needs the UniqueId assigned here.
  ReportClear(clear, board, *seq);
  cell.RemoveElement(this);
  if (ToBeFormedOnClear) {
    auto formation = std::make_shared<ElementFormation>();
    formation->Element = std::move(ToBeFormedOnClear);
    formation->LocationToForm = &cell;
    formation->ParentContainerUniqueId = clear->UniqueId;
    board.AddFormation(std::move(formation));
    ToBeFormedOnClear = nullptr;
  }
  return clear;
}

bool MatchThreeElement::AddElementWaitingForFormation(const CellElementPtr& element) {
  if (!AllowElementsToQueueForClear()) return false;
  // Replaces an element that is already waiting.
  ToBeFormedOnClear = element;
  return true;
}

bool MatchThreeElement::IsReachedBy(const BoardEvent& boardEvent, bool reactsToAdjacentHits) const {
  const auto* hit = As<HitEvent>(&boardEvent);
  if (!hit || !ParentCell) return false;
  // Elements that ignore adjacent hits accept only the type Through.
  if (!reactsToAdjacentHits && hit->HitType != HitType::Through) return false;
  return !ParentCell->IsBlockingTagForElement<ClearableTag>(*this);
}

void MatchThreeElement::ReportClear(const std::shared_ptr<ElementClear>& clear,
                                    MatchThreeBoardCommunicator& board, LevelSequence& seq) {
  board.AddClear(clear);
  auto package = std::make_shared<UpdatePackage>();
  package->ReferencePrefixId = "clear";
  // The id is set after the clear was queued, on the same shared object. OriginEvent must not be
  // null, as its package becomes the parent.
  clear->UniqueId = seq.SendPackage(std::move(package), clear->OriginEvent->UniquePackageContainerId);
}
