/*
 * Reads the moves left at the moment `Act` runs and sends them in a newly made package. `Act`
 * returns true whatever the count is.
 */
#include "level/match3/input/PlayerInputBeginMechanic.h"

#include "level/engine/session/LevelLimitModule.h"

void PlayerInputBeginUpdate::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("NumberOfMovesLeft", NumberOfMovesLeft);
}

PlayerInputBeginMechanic::PlayerInputBeginMechanic() {
  AddRequiredCommunicator<MoveLimitCommunicator>();
}

bool PlayerInputBeginMechanic::Act() {
  auto package = std::make_shared<PlayerInputBeginUpdate>();
  package->NumberOfMovesLeft = GetCommunicator<MoveLimitCommunicator>()->GetMoves();
  SendPackage(std::move(package));
  return true;
}
