/*
 * Collects work for the main thread in one shared `State` behind a lock. The runner registers with
 * `AddListener` and fetches the work each frame with `GetTasksToExecute` and `GetCoroutines`.
 * Tasks and coroutine steps run outside the lock, which isn't recursive, so they may call these
 * methods themselves.
 */
#include "framework/threading/TaskQueue.h"

#include <algorithm>
#include <mutex>

namespace {

struct EveryFrameTask {
  std::shared_ptr<bool> IsWanted;
  TaskQueue::Action Run;
};

/// Wraps an action so that it does nothing after its subscription has ended.
TaskQueue::Action SkipIfCancelled(std::shared_ptr<bool> isWanted, TaskQueue::Action action) {
  return [isWanted = std::move(isWanted), action = std::move(action)] {
    if (*isWanted && action) action();
  };
}

struct State {
  std::mutex Lock;
  std::thread::id MainThread;
  std::vector<const void*> Listeners;
  std::vector<EveryFrameTask> EveryFrame;
  std::vector<TaskQueue::Action> SingleExecution;
  std::vector<SteppedRoutine> Coroutines;
};

State& Shared() {
  // Created at the first call, so other static objects can use the queue during their own
  // construction.
  static State state;
  return state;
}

}  // namespace

void TaskQueue::AddTask(Action task) {
  if (!task) return;
  State& state = Shared();
  {
    std::lock_guard lock(state.Lock);
    // `MainThread` keeps its value after the last listener has gone. Without the check for
    // listeners, tasks from other threads would then wait for a runner that no longer exists.
    if (!state.Listeners.empty() && state.MainThread != std::this_thread::get_id()) {
      state.SingleExecution.push_back(std::move(task));
      return;
    }
  }
  task();
}

Subscription TaskQueue::AddEveryFrameTask(Action task) {
  const auto isWanted = std::make_shared<bool>(true);
  State& state = Shared();
  std::lock_guard lock(state.Lock);
  state.EveryFrame.push_back({isWanted, SkipIfCancelled(isWanted, std::move(task))});
  return Subscription(isWanted);
}

Subscription TaskQueue::AddDelayedAction(Action action, float seconds) {
  const auto isWanted = std::make_shared<bool>(true);
  // The first step returns the delay and the second runs the action, so the time counts from the
  // frame that picks up the coroutine. After a cancellation the coroutine stays until it is due
  // and then does nothing.
  AddCoroutine([run = SkipIfCancelled(isWanted, std::move(action)), seconds,
                hasWaited = false]() mutable -> std::optional<float> {
    if (!std::exchange(hasWaited, true)) return seconds;
    run();
    return std::nullopt;
  });
  return Subscription(isWanted);
}

bool TaskQueue::AddCoroutine(SteppedRoutine run) {
  State& state = Shared();
  std::lock_guard lock(state.Lock);
  if (!run || state.Listeners.empty()) return false;
  state.Coroutines.push_back(std::move(run));
  return true;
}

bool TaskQueue::IsMainThread() {
  State& state = Shared();
  std::lock_guard lock(state.Lock);
  return state.MainThread == std::this_thread::get_id();
}

bool TaskQueue::IsAnyoneListening() {
  State& state = Shared();
  std::lock_guard lock(state.Lock);
  return !state.Listeners.empty();
}

void TaskQueue::AddListener(const void* listener, std::thread::id mainThread) {
  State& state = Shared();
  std::lock_guard lock(state.Lock);
  state.MainThread = mainThread;
  if (std::ranges::find(state.Listeners, listener) == state.Listeners.end())
    state.Listeners.push_back(listener);
}

void TaskQueue::RemoveListener(const void* listener) {
  State& state = Shared();
  std::lock_guard lock(state.Lock);
  std::erase(state.Listeners, listener);
}

std::vector<TaskQueue::Action> TaskQueue::GetTasksToExecute() {
  State& state = Shared();
  std::lock_guard lock(state.Lock);
  std::erase_if(state.EveryFrame, [](const EveryFrameTask& task) { return !*task.IsWanted; });
  std::vector<Action> tasks;
  // Copied, because these tasks stay for the next frame. With A and B every frame and X once, this
  // call returns A, B, X and the next one A, B.
  for (const EveryFrameTask& task : state.EveryFrame) tasks.push_back(task.Run);
  std::ranges::move(state.SingleExecution, std::back_inserter(tasks));
  state.SingleExecution.clear();
  return tasks;
}

std::vector<SteppedRoutine> TaskQueue::GetCoroutines() {
  State& state = Shared();
  std::lock_guard lock(state.Lock);
  return std::exchange(state.Coroutines, {});
}

void TaskQueue::Clear() {
  State& state = Shared();
  // Destroyed outside the lock, since destructors of captured objects may queue more tasks.
  std::vector<EveryFrameTask> everyFrame;
  std::vector<Action> single;
  std::vector<SteppedRoutine> coroutines;
  // Declared after the vectors and so released before they are destroyed, since locals are
  // destroyed in reverse order.
  std::lock_guard lock(state.Lock);
  everyFrame.swap(state.EveryFrame);
  single.swap(state.SingleExecution);
  coroutines.swap(state.Coroutines);
}
