/*
 * Spends moves and records time in the module that holds a communicator's limit.
 */
#include "level/engine/session/LevelLimitModule.h"

bool MoveLimitCommunicator::AttemptMoveRemoval() {
  // Reading the flag also clears it, so it spares a single move.
  if (std::exchange(ShouldSkipNextMove, false)) return false;
  GetMoveModule()->SubtractOneMove();
  return true;
}

void TimeLimitCommunicator::SetTimeSpentInSeconds(int seconds) {
  // Without a time module, the call has no effect.
  if (auto* module = dynamic_cast<TimeLimitationModule*>(GetModule().get()))
    module->SetTimeSpentInSeconds(seconds);
}
