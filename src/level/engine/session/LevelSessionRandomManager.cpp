/*
 * Hands out the running session's generator inside a `Scope`, else one made per thread on first
 * use.
 */
#include "level/engine/session/LevelSessionRandomManager.h"

#include <optional>

#include "framework/values/RandomCreator.h"

thread_local Random* LevelSessionRandomManager::_current = nullptr;

Random& LevelSessionRandomManager::GetRandom() {
  if (_current) return *_current;
  thread_local Random ownOfThread(RandomCreator::GenerateTimeBasedSeed());
  return ownOfThread;
}
