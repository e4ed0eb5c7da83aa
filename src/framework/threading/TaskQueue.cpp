#include "framework/threading/TaskQueue.h"

#include <algorithm>
#include <mutex>

namespace {

struct State {
  std::mutex Lock;
  std::thread::id MainThread;
  std::vector<const void*> Listeners;
  std::vector<TaskQueue::Action> EveryUpdate;
  std::vector<TaskQueue::Action> SingleExecution;
  std::vector<SteppedRoutine> Coroutines;
};

State& Shared() {
  static State state;
  return state;
}

}  // namespace

void TaskQueue::AddTask(Action task, bool runEveryUpdate) {
  if (!task) return;
  State& state = Shared();
  {
    std::lock_guard lock(state.Lock);
    if (!state.Listeners.empty()) {
      if (runEveryUpdate) {
        state.EveryUpdate.push_back(std::move(task));
        return;
      }
      if (state.MainThread != std::this_thread::get_id()) {
        state.SingleExecution.push_back(std::move(task));
        return;
      }
    }
  }
  task();
}

void TaskQueue::AddDelayedAction(Action action, float seconds) {
  AddCoroutine(DelayAction(std::move(action), seconds));
}

SteppedRoutine TaskQueue::DelayAction(Action action, float seconds) {
  return [action = std::move(action), seconds, hasWaited = false]() mutable -> std::optional<float> {
    if (!std::exchange(hasWaited, true)) return seconds;
    if (action) action();
    return std::nullopt;
  };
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
  std::vector<Action> tasks = state.EveryUpdate;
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
  // What the actions hold is let go outside the lock: it may queue more.
  std::vector<Action> everyUpdate, single;
  std::vector<SteppedRoutine> coroutines;
  std::lock_guard lock(state.Lock);
  everyUpdate.swap(state.EveryUpdate);
  single.swap(state.SingleExecution);
  coroutines.swap(state.Coroutines);
}
