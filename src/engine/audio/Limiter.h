#pragma once

#include <array>
#include <atomic>
#include <cstddef>
#include <cstdint>

/// Prevents clipping when many sounds are played at once. Sounds are mixed at a quarter of their level to
/// leave headroom; the limiter restores the level and reduces it smoothly where it would be too high.
class Limiter {
 public:
  static constexpr float MixLevel = 0.25f;

  /// Processes stereo pairs in place. The output is delayed slightly, so that the level is reduced before a
  /// peak arrives.
  void Run(int16_t* samples, size_t pairs);
  /// The current gain. Can be called on any thread.
  float GetLevel() const { return _level; }

 private:
  static constexpr size_t LookAhead = 128;
  std::array<int16_t, 2 * LookAhead> _waiting{};
  size_t _next = 0;
  std::atomic<float> _level = 1;
  /// Target gain for the next `_hold` stereo pairs.
  float _target = 1;
  size_t _hold = 0;
};
