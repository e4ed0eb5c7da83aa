#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

/// Keeps many sounds at once below the loudest that can be played. They are mixed at a quarter of their
/// level, which leaves room for their sum; here they get it back, softly less where it would be too loud.
class Limiter {
 public:
  static constexpr float MixLevel = 0.25f;

  /// Pairs of left and right, changed in place. They come out a moment later, so that the level is down
  /// before the loud one arrives.
  void Run(int16_t* samples, size_t pairs);

 private:
  static constexpr size_t LookAhead = 128;
  std::array<int16_t, 2 * LookAhead> _waiting{};
  size_t _next = 0;
  float _level = 1;
  /// What the level goes down to, for so many more samples.
  float _target = 1;
  size_t _hold = 0;
};
