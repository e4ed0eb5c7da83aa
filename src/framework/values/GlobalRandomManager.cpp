/*
 * Holds the one generator of the process, created on first use and replaced whenever a new seed is
 * generated.
 */
#include "framework/values/GlobalRandomManager.h"

#include <chrono>
#include <optional>

#include <unistd.h>

namespace {
std::optional<Random> global;
}

int32_t RandomCreator::GenerateTimeBasedSeed() {
  using namespace std::chrono;
  const auto sinceStart = duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
  // The process id separates processes that start in the same millisecond. Unsigned addition wraps
  // instead of overflowing.
  return static_cast<int32_t>(static_cast<uint32_t>(sinceStart) + static_cast<uint32_t>(getpid()));
}

Random& GlobalRandomManager::GetRandom() {
  if (!global) GenerateNewRandom();
  return *global;
}

int32_t GlobalRandomManager::GenerateNewRandom() {
  const int32_t seed = RandomCreator::GenerateTimeBasedSeed();
  global.emplace(seed);
  return seed;
}
