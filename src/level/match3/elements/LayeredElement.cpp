/*
 * Leaves the layer logic to LayeredElementExtension, which must have been added before these
 * methods run. On a reaction the extension changes the element or its cell and returns a record,
 * which is then reported.
 */
#include "level/match3/elements/LayeredElement.h"

#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/elements/LayeredElementExtension.h"

std::vector<CellElementPtr> LayeredElement::BuildAllPossibleVariants() const {
  return GetExtension<LayeredElementExtension>()->BuildAllPossibleVariants();
}

void LayeredElement::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                          LevelCommunicationAccessor& comm, LevelSequence* seq) {
  ReportClear(GetExtension<LayeredElementExtension>()->Clear(boardEvent),
              *comm.GetCommunicator<MatchThreeBoardCommunicator>(), *seq);
}
