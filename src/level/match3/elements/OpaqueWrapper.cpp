/*
 * Sets up a coloured piece that is replaced when it is hit: it clears itself, generates a new
 * element and puts that into the same cell. The formation is sent as a child of the clear, so the
 * clear has to come first.
 */
#include "level/match3/elements/OpaqueWrapper.h"

#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/match3/board/ElementClear.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/cascade/ElementDropExtension.h"
#include "level/match3/cascade/ElementGeneratorExtension.h"
#include "level/match3/elements/MatchableTag.h"
#include "level/match3/hits/ElementFormation.h"

void OpaqueWrapper::LoadAllData() {
  AddAbilityTag<TouchableTag>();
  AddAbilityTag<MatchableTag>();
  AddAbilityTag<CascadableTag>();
  AddAbilityTag<ClearableTag>();
  AddBlockingTag<ClearableTag>();
  AddExtension<ElementGeneratorExtension>();
  AddExtension<ElementDropExtension>();
}

std::vector<CellElementPtr> OpaqueWrapper::BuildAllPossibleVariants() const {
  return GetTag<MatchableTag>()->BuildAllPossibleVariants();
}

void OpaqueWrapper::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                         LevelCommunicationAccessor& comm, LevelSequence* seq) {
  // Saved first, because the wrapper leaves its cell during Clear.
  Cell* cell = ParentCell;
  // Besides supplying the parent id, the record holds a reference to this wrapper, which Generate
  // still uses after the removal.
  const auto clear = Clear(comm, seq, boardEvent);
  GenerationInformation info;
  info.Data = comm.GetCommunicator<BoardCommunicator>();
  ElementFormation formation;
  formation.Element = Generate(info);
  // If nothing is generated, the clear stands and no formation is sent.
  if (!formation.Element) return;
  cell->AddElement(formation.Element);
  formation.LocationToForm = cell;
  formation.ParentContainerUniqueId = clear->UniqueId;
  formation.SendForm(*seq);
}

MatchThreeElementPtr OpaqueWrapper::Generate(const GenerationInformation& info) const {
  return GetExtension<ElementDropExtension>()->Generate(*GetExtension<ElementGeneratorExtension>(), info);
}
