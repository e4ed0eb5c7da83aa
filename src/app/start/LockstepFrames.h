#pragma once

#include <atomic>
#include <cstdint>

#include "engine/core/EngineService.h"

class Engine;

/// Keeps other threads in step with headless frames, which take no real time: their results are available in
/// the next frame, like for a player. The game's clock also advances with the frames, which affects lives and
/// timeouts. A run therefore has the same results on fast and on busy machines.
class LockstepFrames : public EngineService {
 public:
  explicit LockstepFrames(const Engine& engine);
  ~LockstepFrames() override;
  void ReadEvents() override;

 private:
  const Engine& _engine;
  int64_t (*_clock)();
  static inline std::atomic<int64_t> _start, _now;
};
