/*
 * Clears the booster flag and the match combo, which live in communicators and would otherwise
 * carry over into the next turn, then sends an EndTurnUpdate.
 */
#include "level/match3/lifecycle/EndTurnEvent.h"

#include "level/match3/boosters/Booster.h"
#include "level/match3/matching/MatchCommunicator.h"

EndTurnCleanupMechanic::EndTurnCleanupMechanic() {
  AddRequiredCommunicator<BoosterCommunicator>();
  AddRequiredCommunicator<MatchCommunicator>();
}

bool EndTurnCleanupMechanic::Act() {
  GetCommunicator<BoosterCommunicator>()->UsedMidGameBoosterThisTurn = false;
  GetCommunicator<MatchCommunicator>()->ResetMatchCombo();
  SendPackage(std::make_shared<EndTurnUpdate>());
  return true;
}
