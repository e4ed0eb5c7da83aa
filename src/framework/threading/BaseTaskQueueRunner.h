#pragma once

#include <thread>
#include <vector>

#include "framework/threading/TaskQueue.h"

/// Runs the tasks of the `TaskQueue` on the main thread. The first instance registers itself and makes its
/// thread the main thread. Create it before starting other threads; tasks for the main thread would otherwise
/// run there.
class BaseTaskQueueRunner {
 public:
  BaseTaskQueueRunner();
  virtual ~BaseTaskQueueRunner();
  BaseTaskQueueRunner(const BaseTaskQueueRunner&) = delete;
  BaseTaskQueueRunner& operator=(const BaseTaskQueueRunner&) = delete;

  /// False if another runner already exists; this one then does nothing.
  bool IsRegistered() const;
  /// Always false after the runner was destroyed.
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
