/*
 * Clears the targets around a collector each time a cascade settles. The collector answers the
 * settle event by scanning its neighbouring cells and calling CollectTarget on each target that
 * isn't blocked. One package announces the whole collection, and its id travels in a new event to
 * the targets.
 */
#include "level/rules/elements/GatherCollector.h"

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelSequence.h"
#include "level/match3/cascade/AfterCascadeSettleEventMechanic.h"

void GatherTarget::LoadAllData() {
  AddAbilityTag<CascadableTag>();
  AddAbilityTag<TouchableTag>();
  AddAbilityTag<ClearableTag>();
}

void GatherCollector::LoadAllData() {
  AddAbilityTag<CascadableTag>();
  AddAbilityTag<TouchableTag>();
}

bool GatherCollector::CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor&,
                                              LevelSequence*) {
  return As<CascadeSettleResponseEvent>(&boardEvent);
}

void GatherCollector::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                           LevelCommunicationAccessor& comm, LevelSequence* seq) {
  // A collector stays inactive while its cell blocks it from falling or being cleared. The null
  // check comes first because the other tests dereference the cell.
  if (!ParentCell || ParentCell->IsBlockingTagForElement<CascadableTag>(*this) ||
      ParentCell->IsBlockingTagForElement<ClearableTag>(*this)) {
    return;
  }
  const ICellRelationships& board = comm.GetCommunicator<BoardCommunicator>()->CellRelationships();
  std::shared_ptr<CascadeSettleResponseEvent> collection;
  for (const Cell* cell : board.GetAllNeighbors(*ParentCell)) {
    auto* target = As<GatherTarget>(cell->GetElementOnLayer<MainLayer>());
    if (!target || cell->IsBlockingTagForElement<ClearableTag>(*target)) continue;
    // Created at the first eligible target, so a collector with nothing to collect sends no
    // package. Later targets reuse the event and its package id.
    if (!collection) {
      collection = std::make_shared<CascadeSettleResponseEvent>();
      collection->UniquePackageContainerId = seq->SendPackage(
          std::make_shared<GathererHasCollectedTargetUpdate>(UniqueId), boardEvent->UniquePackageContainerId);
    }
    target->CollectTarget(comm, seq, collection);
  }
}

void GathererHasCollectedTargetUpdate::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("GathererId", GathererId);
}
