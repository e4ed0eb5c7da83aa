/*
 * Keeps tasks with their callbacks until a check finds that they have ended. Threads append under
 * the lock; the check moves ended entries to a local list and calls back from there, in the order
 * in which they were added.
 */
#include "framework/tasks/EngineSafeAsyncManager.h"

#include "framework/core/Log.h"

namespace {
const Logger logger("EngineSafeAsyncManager");
}

void EngineSafeAsyncManager::Add(std::shared_ptr<ITaskCompletionInstruction> instruction) {
  const std::lock_guard lock(_lock);
  _uponTaskCompletionInstructionList.push_back(std::move(instruction));
}

void EngineSafeAsyncManager::AddTaskCompletionInstruction(const Task<>& basisTask,
                                                          std::function<void()> successCallBack,
                                                          Failure failureCallBack) {
  Add(std::make_shared<Instruction<void>>(basisTask, std::move(successCallBack), std::move(failureCallBack)));
}

void EngineSafeAsyncManager::ExecuteActionOnMainThread(std::function<void()> actionToExecute) {
  // A task that has already ended is picked up by the next check. It can't fail, so it needs no
  // failure callback.
  const TaskCompletionSource<> ended;
  ended.TrySetResult();
  AddTaskCompletionInstruction(ended.Task(), std::move(actionToExecute), nullptr);
}

void EngineSafeAsyncManager::CheckForandExecuteTheCompletionInstructionsOfCompletedTasks() {
  std::vector<std::shared_ptr<ITaskCompletionInstruction>> ended;
  {
    const std::lock_guard lock(_lock);
    std::erase_if(_uponTaskCompletionInstructionList, [&](const auto& instruction) {
      if (instruction->State() == TaskState::Running) return false;
      ended.push_back(instruction);
      return true;
    });
  }
  // The lock is free here, so a callback can add instructions without a deadlock. They wait for
  // the next check.
  for (const auto& instruction : ended) {
    try {
      if (instruction->State() == TaskState::Completed) instruction->InvokeSuccessCallBack();
      // A cancelled task matches neither line and is dropped silently.
      if (instruction->State() == TaskState::Faulted) instruction->InvokeFailureCallBack();
    } catch (const std::exception& error) {
      // Caught for each callback, so that the remaining ones still run.
      logger.Error("a callback failed: {0}", error.what());
    }
  }
}
