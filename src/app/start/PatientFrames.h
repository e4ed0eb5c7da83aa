#pragma once

#include <atomic>
#include <cstdint>

#include "engine/core/EngineService.h"

class Engine;

/// Frames without a display take no real time, so the threads would fall behind: what one frame asks of them
/// is there for the next one, as it would be for a player. The day goes on with the frames, too: lives come
/// back after as many as a player would see, and whoever waits for an answer gives up after as many. So a run
/// is the same on a quick machine and on a busy one.
class PatientFrames : public EngineService {
 public:
  explicit PatientFrames(const Engine& engine);
  ~PatientFrames() override;
  void ReadEvents() override;

 private:
  const Engine& _engine;
  int64_t (*_clock)();
  static inline std::atomic<int64_t> _start, _now;
};
