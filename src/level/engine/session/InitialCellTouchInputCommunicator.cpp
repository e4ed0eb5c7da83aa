/*
 * Duplicates the communicator, together with its touch cell if there is one.
 */
#include "level/engine/session/CellPositionInputEvent.h"

std::shared_ptr<LevelCommunicator> InitialCellTouchInputCommunicator::Copy() const {
  // Relies on `Make` returning an instance of this class.
  auto copy = std::static_pointer_cast<InitialCellTouchInputCommunicator>(LevelCommunicator::Copy());
  if (TouchCell) copy->TouchCell = TouchCell->Copy();
  return copy;
}
