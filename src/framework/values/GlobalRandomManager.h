#pragma once

#include <vector>

#include "framework/values/RandomCreator.h"

/// The chance of everything outside the levels. Main thread only; a level draws from a generator of its own.
class GlobalRandomManager {
 public:
  static Random& GetRandom();
  /// Starts over with a new seed and returns it.
  static int32_t GenerateNewRandom();

  static int RandNumber(int low, int high) { return RandomCreator::RandNumber(low, high, GetRandom()); }
  static double RandDouble(double low, double high) {
    return RandomCreator::RandDouble(low, high, GetRandom());
  }
  template <class T>
  static void Shuffle(std::vector<T>& list) {
    RandomCreator::Shuffle(list, GetRandom());
  }
};
