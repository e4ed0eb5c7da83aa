/*
 * Takes clears from the front of the board's queue, adds their score and reports them as update
 * packages. Act handles at most one clear per call: UseNextClear decides whether to take it, then
 * ProcessClear scores it and sends either a deletion or a transformation. The score and the
 * package both receive the clear's UniqueId, which ties them to the same clear.
 */
#include "level/match3/hits/CrushMechanic.h"

#include "level/engine/session/ScoreModule.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"

void ItemDeleteUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("ElementToDeleteId", ElementToDeleteId);
}

TransformElementUpdatePackage::TransformElementUpdatePackage(const CellElement& before,
                                                             const CellElement& after,
                                                             std::optional<CellPosition> position)
    : OldElementId(before.UniqueId), NewElement(after.ExportProfile()), Location(position) {}

// Both elements of the clear must be set, because they are dereferenced here. The layer flag is
// assigned in the body since a delegating constructor can't initialise members as well.
TransformElementUpdatePackage::TransformElementUpdatePackage(const ElementClear& clear)
    : TransformElementUpdatePackage(*clear.PreviousCellElement, *clear.AfterClearElement, clear.Pos) {
  IsALayerChange = clear.IsLayerChange;
}

void TransformElementUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("IsALayerChange", IsALayerChange);
  fields("OldElementId", OldElementId);
  fields("NewElement", NewElement);
  fields("Location", Location);
}

CrushMechanic::CrushMechanic() {
  AddRequiredCommunicator<MatchThreeBoardCommunicator>();
  AddRequiredCommunicator<ScoreCommunicator>();
}

bool CrushMechanic::Act() {
  const auto& queue = GetCommunicator<MatchThreeBoardCommunicator>()->ClearQueue;
  // Copies the shared pointer, because UseNextClear pops the queue entry and the clear is still
  // needed afterwards.
  const std::shared_ptr<ElementClear> next = queue.empty() ? nullptr : queue.front();
  if (!UseNextClear(next)) return false;
  ProcessClear(next);
  return true;
}

// An override that declines a clear must leave it in the queue, because Act then returns false
// without processing it.
bool CrushMechanic::UseNextClear(const std::shared_ptr<ElementClear>& nextClear) {
  if (!nextClear) return false;
  GetCommunicator<MatchThreeBoardCommunicator>()->ClearQueue.pop_front();
  return true;
}

void CrushMechanic::ScoreClear(const std::shared_ptr<ElementClear>& nextClear) {
  GetCommunicator<ScoreCommunicator>()->WriteModule().AddScore(nextClear, nextClear->UniqueId, this,
                                                               GetCommunication(), AssociatedSequence);
}

void CrushMechanic::SendClear(const std::shared_ptr<ElementClear>& nextClear) {
  if (nextClear->IsARemoval) {
    SendPackage(std::make_shared<ItemDeleteUpdatePackage>(nextClear->AfterClearElement->UniqueId),
                nextClear->UniqueId);
  } else {
    SendPackage(std::make_shared<TransformElementUpdatePackage>(*nextClear), nextClear->UniqueId);
  }
}

void CrushMechanic::ProcessClear(const std::shared_ptr<ElementClear>& nextClear) {
  ScoreClear(nextClear);
  SendClear(nextClear);
}
