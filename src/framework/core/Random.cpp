#include "framework/core/Random.h"

#include <stdexcept>

namespace {

uint64_t SplitMix(uint64_t& state) {
  uint64_t z = (state += 0x9e3779b97f4a7c15u);
  z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9u;
  z = (z ^ (z >> 27)) * 0x94d049bb133111ebu;
  return z ^ (z >> 31);
}

uint64_t RotateLeft(uint64_t value, int bits) {
  return (value << bits) | (value >> (64 - bits));
}

}  // namespace

Random::Random(int32_t seed) {
  uint64_t state = static_cast<uint32_t>(seed);
  _state[0] = SplitMix(state);
  _state[1] = SplitMix(state);
}

// xoroshiro128+. Its lowest bits are weak and aren't used below.
uint64_t Random::Next() {
  const uint64_t first = _state[0];
  uint64_t second = _state[1];
  const uint64_t result = first + second;
  second ^= first;
  _state[0] = RotateLeft(first, 24) ^ second ^ (second << 16);
  _state[1] = RotateLeft(second, 37);
  return result;
}

int Random::NextInt(int low, int high) {
  if (low > high) throw std::invalid_argument("the lower bound of a random number lies above the upper one");
  const uint64_t range = static_cast<uint64_t>(static_cast<int64_t>(high) - low);
  if (range == 0) return low;
  // Multiplies the upper 32 bits by the range. Avoids a division; the bias is negligible.
  return static_cast<int>(low + static_cast<int64_t>(((Next() >> 32) * range) >> 32));
}

double Random::NextDouble() {
  return static_cast<double>(Next() >> 11) * 0x1.0p-53;
}
