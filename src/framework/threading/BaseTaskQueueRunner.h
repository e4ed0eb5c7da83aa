#pragma once

#include <thread>
#include <vector>

#include "framework/threading/TaskQueue.h"

/// Runs the tasks of the `TaskQueue` on the main thread. The first instance registers itself and makes its
/// thread the main thread. Create it before starting other threads, because tasks added without a runner run
/// on the calling thread.
class BaseTaskQueueRunner {
 public:
  BaseTaskQueueRunner();
  virtual ~BaseTaskQueueRunner();
  BaseTaskQueueRunner(const BaseTaskQueueRunner&) = delete;
  BaseTaskQueueRunner& operator=(const BaseTaskQueueRunner&) = delete;

  /// False if another runner was registered when this one was created. `Update` then does nothing.
  bool IsRegistered() const;
  /// Always false without a registered runner.
  static bool IsMainThread();

  /// Runs one frame. seconds: game time since the previous frame.
  void Update(float seconds);

 private:
  struct Running {
    SteppedRoutine Routine;
    float Wait;
  };
  /// Returns false when the coroutine has ended.
  static bool Step(Running& running);

  std::vector<Running> _running;
};
