/*
 * Merges the requirements of components and resolves their lookups through the session. A
 * component that the session lacks is logged and gives null, whereas before `AddToSession` the
 * result is null without a log entry.
 */
#include "level/engine/session/LevelComponentAccessor.h"

#include "framework/core/Log.h"

const Logger logger("LevelComponentAccessor");

// Appends without removing duplicates, so a class that both components require is listed twice.
void LevelComponentAccessor::AddRequirementsOf(const LevelComponentAccessor& other) {
  _requiredWorkers.insert(_requiredWorkers.end(), other._requiredWorkers.begin(),
                          other._requiredWorkers.end());
  _requiredCommunicators.insert(_requiredCommunicators.end(), other._requiredCommunicators.begin(),
                                other._requiredCommunicators.end());
}

LevelCommunicator* LevelComponentAccessor::FindCommunicator(const Kind& kind) const {
  if (!Accessor) return nullptr;
  LevelCommunicator* found = Accessor->FindCommunicator(kind);
  if (!found) logger.Error("Missing Communicator: {}", kind.Name());
  return found;
}

LevelWorker* LevelComponentAccessor::FindWorker(const Kind& kind) const {
  if (!Accessor) return nullptr;
  LevelWorker* found = Accessor->FindWorker(kind);
  if (!found) logger.Error("Missing Worker: {}", kind.Name());
  return found;
}
