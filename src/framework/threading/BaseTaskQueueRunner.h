#pragma once

#include <thread>
#include <vector>

#include "framework/threading/TaskQueue.h"

/// Runs on the main thread what the `TaskQueue` holds. The first runner made registers itself and makes its
/// thread the main thread; it must exist before any other thread starts, or work meant for the main thread
/// runs there.
class BaseTaskQueueRunner {
 public:
  BaseTaskQueueRunner();
  virtual ~BaseTaskQueueRunner();
  BaseTaskQueueRunner(const BaseTaskQueueRunner&) = delete;
  BaseTaskQueueRunner& operator=(const BaseTaskQueueRunner&) = delete;

  /// False for a runner that found another one in place; it does nothing.
  bool IsRegistered() const;
  /// False everywhere once the runner is gone.
  static bool IsMainThread();

  /// One frame, with the game time that has passed since the last one.
  void Update(float seconds);

 private:
  struct Running {
    SteppedRoutine Routine;
    float Wait;
  };
  /// False when the routine has ended.
  static bool Step(Running& running);

  std::vector<Running> _running;
};
