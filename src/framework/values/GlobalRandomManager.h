#pragma once

#include <vector>

#include "framework/values/RandomCreator.h"

/// Global random generator. Not for level rules, which have their own. Main thread only.
class GlobalRandomManager {
 public:
  static Random& GetRandom();
  /// Sets a new seed and returns it.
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
