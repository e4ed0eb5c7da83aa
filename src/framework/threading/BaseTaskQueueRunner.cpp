/*
 * Processes the `TaskQueue` once a frame: `Update` runs the waiting tasks, then continues the
 * coroutines it already holds and finally starts the new ones. Unfinished coroutines stay in
 * `_running` with their remaining wait. The atomic `instance` admits one registered runner at a
 * time, and its destructor makes room for another.
 */
#include "framework/threading/BaseTaskQueueRunner.h"

#include <atomic>

#include "framework/core/Log.h"

namespace {

const Logger logger("BaseTaskQueueRunner");
std::atomic<const BaseTaskQueueRunner*> instance;
std::atomic<std::thread::id> mainThread;

}  // namespace

BaseTaskQueueRunner::BaseTaskQueueRunner() {
  const BaseTaskQueueRunner* none = nullptr;
  if (!instance.compare_exchange_strong(none, this)) return;
  mainThread = std::this_thread::get_id();
  TaskQueue::AddListener(this, mainThread);
}

BaseTaskQueueRunner::~BaseTaskQueueRunner() {
  if (!IsRegistered()) return;
  TaskQueue::RemoveListener(this);
  mainThread = std::thread::id();
  instance = nullptr;
}

bool BaseTaskQueueRunner::IsRegistered() const {
  return instance == this;
}

bool BaseTaskQueueRunner::IsMainThread() {
  return mainThread.load() == std::this_thread::get_id();
}

void BaseTaskQueueRunner::Update(float seconds) {
  if (!IsRegistered()) return;
  for (const TaskQueue::Action& task : TaskQueue::GetTasksToExecute()) {
    // An exception in one task must not prevent the others from running.
    try {
      task();
    } catch (const std::exception& error) {
      logger.Error("A task failed: {0}", error.what());
    }
  }
  for (Running& running : std::exchange(_running, {})) {
    running.Wait -= seconds;
    // With a wait of 0.05 seconds and frames of 0.02, the remainder is 0.03, 0.01 and -0.01, so
    // the step runs in the third frame. The overshoot isn't carried over.
    if (running.Wait > 0 || Step(running)) _running.push_back(std::move(running));
  }
  // Coroutines added by the steps above start in this frame, those added during this loop in the
  // next.
  for (SteppedRoutine& routine : TaskQueue::GetCoroutines()) {
    Running running{std::move(routine), 0};
    if (Step(running)) _running.push_back(std::move(running));
  }
}

bool BaseTaskQueueRunner::Step(Running& running) {
  try {
    const std::optional<float> wait = running.Routine();
    running.Wait = wait.value_or(0);
    return wait.has_value();
  } catch (const std::exception& error) {
    logger.Error("A routine failed: {0}", error.what());
    return false;
  }
}
