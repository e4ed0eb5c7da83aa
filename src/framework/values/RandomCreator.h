/*
 * Random draws whose generator is passed in by the caller, and a seed to start one.
 */
#pragma once

#include <utility>
#include <vector>

#include "framework/core/Random.h"

/// Basic random functions.
class RandomCreator {
 public:
  static int32_t GenerateTimeBasedSeed();
  /// Uniform in [low, high).
  static int RandNumber(int low, int high, Random& random) { return random.NextInt(low, high); }
  /// Uniform in [low, high).
  static double RandDouble(double low, double high, Random& random) {
    return low + (high - low) * random.NextDouble();
  }
  template <class T>
  static void Shuffle(std::vector<T>& list, Random& random) {
    const int count = static_cast<int>(list.size());
    for (int i = 0; i < count; ++i) {
      // Picks from the places not yet settled, including i itself: with 4 items and i = 2, either
      // 2 or 3. Drawing from all places would favour some orders.
      const int other = RandNumber(i, count, random);
      if (other != i) std::swap(list[i], list[other]);
    }
  }
};
