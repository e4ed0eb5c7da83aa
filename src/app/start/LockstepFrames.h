#pragma once

#include <atomic>
#include <cstdint>

#include "engine/core/EngineService.h"

class Engine;

/// Waits for the other threads before each headless frame, since these frames take no real time. The game's
/// clock also advances with the frames. A run therefore has the same results on fast and on busy machines.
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
