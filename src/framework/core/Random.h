#pragma once

#include <cstdint>

/// A seeded random generator with identical results on all machines.
class Random {
 public:
  explicit Random(int32_t seed = 0);

  /// Uniform in [low, high). Returns `low` if both are equal.
  int NextInt(int low, int high);
  /// Uniform in [0, 1).
  double NextDouble();

 private:
  uint64_t Next();
  uint64_t _state[2];
};
