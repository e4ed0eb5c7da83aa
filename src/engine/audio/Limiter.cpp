/*
 * Delays the mix by 128 stereo pairs and starts to lower the gain when a loud pair enters, so that
 * the gain has settled by the time that pair leaves.
 */
#include "engine/audio/Limiter.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

void Limiter::Run(int16_t* samples, size_t pairs) {
  constexpr float loudest = 28500, attack = 0.05f, release = 0.0001f;
  float level = _level;
  for (size_t i = 0; i < pairs; ++i) {
    int16_t* incoming = samples + 2 * i;
    const auto peak = static_cast<float>(std::max(std::abs(incoming[0]), std::abs(incoming[1]))) / MixLevel;
    const float wanted = peak > loudest ? loudest / peak : 1;
    // Keeps the target for the whole delay, since a peak may be only one sample long.
    if (wanted < 1 && wanted <= (_hold > 0 ? _target : level)) {
      _target = wanted;
      _hold = LookAhead;
    }
    if (_hold > 0) {
      // Each pair closes 5% of the gap, so about 0.14% is left after 128 pairs. A mixed peak of
      // 14250 is 57000 at full level, which makes the target 0.5.
      level += std::min(_target - level, 0.0f) * attack;
      --_hold;
    } else {
      level += (1 - level) * release;
    }
    for (int side = 0; side < 2; ++side) {
      const auto leaving = static_cast<float>(_waiting[2 * _next + side]) * level / MixLevel;
      _waiting[2 * _next + side] = incoming[side];
      incoming[side] = static_cast<int16_t>(std::lround(std::clamp(leaving, -32767.0f, 32767.0f)));
    }
    _next = (_next + 1) % LookAhead;
  }
  _level = level;
}
