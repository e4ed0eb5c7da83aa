/*
 * Empties a queue of actions and then polls the waiting predicates, once per `Update`. `_lock`
 * guards both lists but is released during each call, so actions and predicates may add more work.
 * Standard exceptions are logged and don't stop the rest.
 */
#include "framework/threading/MainThreadRunner.h"

#include "framework/core/Log.h"

namespace {

const Logger logger("MainThreadRunner");

/// Returns the result of the call, or false if it threw.
template <class Call>
bool Guarded(const Call& call) {
  try {
    return call();
  } catch (const std::exception& error) {
    logger.Error("An action failed: {0}", error.what());
    return false;
  }
}

bool RunIfSet(const MainThreadRunner::Action& action) {
  if (action) action();
  return true;
}

}  // namespace

void MainThreadRunner::Enqueue(Action action) {
  std::lock_guard lock(_lock);
  _queue.push_back(std::move(action));
}

void MainThreadRunner::AddWait(std::function<bool()> isReady, Action action) {
  std::lock_guard lock(_lock);
  _waitTasks.push_back(std::make_shared<WaitTask>(WaitTask{std::move(isReady), std::move(action)}));
}

void MainThreadRunner::Update() {
  std::unique_lock lock(_lock);
  while (!_queue.empty()) {
    Action action = std::move(_queue.front());
    _queue.pop_front();
    lock.unlock();
    Guarded([&] { return RunIfSet(action); });
    action = nullptr;  // Destroyed outside the lock, since destructors may queue actions.
    lock.lock();
  }
  std::vector<std::shared_ptr<WaitTask>> tasks = _waitTasks;
  lock.unlock();

  // A predicate that throws counts as not ready; it stays in `_waitTasks` and is checked again in
  // the next frame.
  std::erase_if(tasks, [](const auto& task) { return !Guarded(task->IsReady); });
  for (const auto& task : tasks) {
    lock.lock();
    // Removed before it runs, so an action that throws isn't repeated.
    std::erase(_waitTasks, task);
    lock.unlock();
    Guarded([&] { return RunIfSet(task->Run); });
  }
}
