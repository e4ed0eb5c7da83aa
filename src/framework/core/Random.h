#pragma once

#include <cstdint>

/// A seeded generator that draws the same numbers on every machine. Handed in wherever chance is needed.
class Random {
 public:
  explicit Random(int32_t seed = 0);

  /// Uniform in [low, high); `low` when both are equal.
  int NextInt(int low, int high);
  /// Uniform in [0, 1).
  double NextDouble();

 private:
  uint64_t Next();
  uint64_t _state[2];
};
