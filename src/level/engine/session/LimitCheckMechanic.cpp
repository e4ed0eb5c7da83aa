/*
 * Checks the limits of a play and uses up its moves, working through the session's communicators.
 * Both `Act` methods return true even if nothing was sent.
 */
#include "level/engine/session/LimitCheckMechanic.h"

#include <algorithm>

#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelLimitModule.h"

void MoveUpdate::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("Moves", Moves);
}

bool LimitCheckMechanic::Act() {
  // Stops at the first limit that is met, so two limits reached together still send one package.
  const bool isLimitMet = std::ranges::any_of(
      GetCommunication().GetAllCommunicators(),
      [](const auto& communicator) { return communicator->HasLimit() && communicator->IsLimitMet(); });
  if (isLimitMet) SendLimitPackage();
  // Called for both results, after any package. An empty function would throw if called.
  if (RespondToLimitResultAction) RespondToLimitResultAction(isLimitMet);
  return true;
}

MoveLimitUpdateMechanic::MoveLimitUpdateMechanic() {
  AddRequiredCommunicator<MoveLimitCommunicator>();
}

bool MoveLimitUpdateMechanic::Act() {
  auto* limit = GetCommunicator<MoveLimitCommunicator>();
  if (limit->AttemptMoveRemoval()) {
    auto update = std::make_shared<MoveUpdate>();
    // Read after the removal, so the package has the remaining moves.
    update->Moves = limit->GetMoves();
    SendPackage(std::move(update));
  }
  return true;
}

TimeLimitUpdateMechanic::TimeLimitUpdateMechanic() {
  AddRequiredCommunicator<TimeLimitCommunicator>();
}
