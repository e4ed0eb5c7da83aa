#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "framework/core/Random.h"

/// Random source of the play on the current thread. All level rules use it, so a seed reproduces a play even
/// if others run in parallel.
class LevelSessionRandomManager {
 public:
  /// Makes a session's generator the current one of this thread until the scope ends.
  class Scope {
   public:
    explicit Scope(Random& random) : _before(_current) { _current = &random; }
    ~Scope() { _current = _before; }
    Scope(const Scope&) = delete;

   private:
    Random* _before;
  };

  /// Returns the session's generator, or outside of sessions the thread's own, seeded with the time.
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
