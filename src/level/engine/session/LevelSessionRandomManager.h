#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "framework/core/Random.h"

/// The seeded random source of the play that the current thread works for. Every level rule draws from here,
/// so that a seed repeats a play, whatever other plays run beside it.
class LevelSessionRandomManager {
 public:
  /// Makes a session's generator the current thread's for as long as it lives.
  class Scope {
   public:
    explicit Scope(Random& random) : _before(_current) { _current = &random; }
    ~Scope() { _current = _before; }
    Scope(const Scope&) = delete;

   private:
    Random* _before;
  };

  /// The session's generator; outside of a session one of the thread's own, seeded by the time.
  static Random& GetRandom();
  static int RandNumber(int low, int high) { return GetRandom().NextInt(low, high); }
  static double RandDouble(double low, double high) { return low + (high - low) * GetRandom().NextDouble(); }
  template <class T>
  static void Shuffle(std::vector<T>& list) {
    Random& random = GetRandom();
    const int count = static_cast<int>(list.size());
    for (int i = 0; i < count; ++i) std::swap(list[i], list[random.NextInt(i, count)]);
  }

 private:
  static thread_local Random* _current;
};
