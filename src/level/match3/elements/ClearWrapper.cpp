/*
 * Wraps another element and releases it when a board event reaches the wrapper. The reaction
 * clears the wrapper, then registers a formation that names the contained element and the
 * wrapper's cell.
 */
#include "level/match3/elements/ClearWrapper.h"

#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/elements/ContainedElementExtension.h"
#include "level/match3/hits/ElementFormation.h"

void ClearWrapper::LoadAllData() {
  AddAbilityTag<CascadableTag>();
  AddAbilityTag<ClearableTag>();
  AddAbilityTag<TouchableTag>();
  AddBlockingTag<ClearableTag>();
  AddExtension<ContainedElementExtension>();
}

void ClearWrapper::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                        LevelCommunicationAccessor& comm, LevelSequence* seq) {
  // Remembered before Clear, which may take the wrapper out of its cell.
  Cell* cell = ParentCell;
  const std::shared_ptr<ElementClear> clear = Clear(comm, seq, boardEvent);
  const CellElementPtr& inside = GetExtension<ContainedElementExtension>()->InsideElement;
  // An empty wrapper is cleared without a formation.
  if (!inside) return;
  auto formation = std::make_shared<ElementFormation>();
  formation->Element = inside;
  formation->LocationToForm = cell;
  // Ties the formation to this particular clear by its id.
  formation->ParentContainerUniqueId = clear->UniqueId;
  comm.GetCommunicator<MatchThreeBoardCommunicator>()->AddFormation(std::move(formation));
}
