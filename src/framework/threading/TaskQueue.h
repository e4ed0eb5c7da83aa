#pragma once

#include <functional>
#include <optional>
#include <thread>
#include <vector>

#include "framework/core/Signal.h"

/// Work that the main thread does in steps over several frames. Each call does the next step and answers how
/// many seconds of game time to wait before the one after it (0: until the next frame), or nothing when it
/// has ended.
using SteppedRoutine = std::function<std::optional<float>()>;

/// Hands work to the main thread, from any thread. A `BaseTaskQueueRunner` empties it once a frame. While
/// there is no runner, tasks run at once on the thread that adds them, and routines are refused.
class TaskQueue {
 public:
  using Action = std::function<void()>;

  /// Runs the task once, at once when already on the main thread.
  static void AddTask(Action task);
  // These run for as long as the caller keeps the subscription, which belongs to the main thread.
  /// On every later frame.
  [[nodiscard]] static Subscription AddEveryFrameTask(Action task);
  /// After some seconds of game time.
  [[nodiscard]] static Subscription AddDelayedAction(Action action, float seconds);
  /// False when nobody would run the routine.
  static bool AddCoroutine(SteppedRoutine run);

  static bool IsMainThread();
  static bool IsAnyoneListening();

  // For the runner.
  static void AddListener(const void* listener, std::thread::id mainThread);
  static void RemoveListener(const void* listener);
  /// Every-frame actions first, then the single ones, oldest first; those leave the queue.
  static std::vector<Action> GetTasksToExecute();
  static std::vector<SteppedRoutine> GetCoroutines();
  /// Forgets all that was added, every-frame actions too: for the end of the process, before the owners of
  /// the actions go.
  static void Clear();
};
