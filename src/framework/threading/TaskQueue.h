#pragma once

#include <functional>
#include <optional>
#include <thread>
#include <vector>

#include "framework/core/Signal.h"

/// A coroutine on the main thread. Each call runs the next step and returns the delay before the following
/// one in seconds of game time (0: next frame), or nothing at the end.
using SteppedRoutine = std::function<std::optional<float>()>;

/// Queues work for the main thread; can be called on any thread. A `BaseTaskQueueRunner` processes the queue
/// once a frame. Without a runner, tasks run immediately on the calling thread and coroutines are rejected.
class TaskQueue {
 public:
  using Action = std::function<void()>;

  /// Runs the task once; immediately if called on the main thread.
  static void AddTask(Action task);
  // Runs the task every frame until the subscription ends. Subscriptions must be ended on the main thread.
  [[nodiscard]] static Subscription AddEveryFrameTask(Action task);
  /// Runs the action after a number of seconds of game time, unless the subscription ends first.
  [[nodiscard]] static Subscription AddDelayedAction(Action action, float seconds);
  /// Returns false if there is no runner.
  static bool AddCoroutine(SteppedRoutine run);

  static bool IsMainThread();
  static bool IsAnyoneListening();

  // For the runner.
  static void AddListener(const void* listener, std::thread::id mainThread);
  static void RemoveListener(const void* listener);
  /// Returns the every-frame tasks, then the one-time tasks, each oldest first. Removes the one-time tasks
  /// from the queue.
  static std::vector<Action> GetTasksToExecute();
  static std::vector<SteppedRoutine> GetCoroutines();
  /// Removes all tasks and coroutines, including every-frame tasks.
  static void Clear();
};
