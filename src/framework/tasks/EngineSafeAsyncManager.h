#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "framework/tasks/Task.h"

/// A task and its callbacks.
class ITaskCompletionInstruction {
 public:
  virtual ~ITaskCompletionInstruction() = default;
  virtual TaskState State() const = 0;
  virtual void InvokeSuccessCallBack() = 0;
  virtual void InvokeFailureCallBack() = 0;
};

/// Calls back on the main thread when a task has ended. `EngineSafeAsyncPump` checks the tasks once a frame.
/// Tasks can be added on any thread. Cancelled tasks don't call back.
class EngineSafeAsyncManager {
 public:
  using Failure = std::function<void(const AggregateError&)>;

  void AddTaskCompletionInstruction(const Task<>& basisTask, std::function<void()> successCallBack,
                                    Failure failureCallBack);
  template <class T>
  void AddTaskCompletionInstruction(const Task<T>& basisTask,
                                    std::type_identity_t<std::function<void(const T&)>> successCallBack,
                                    Failure failureCallBack) {
    Add(std::make_shared<Instruction<T>>(basisTask, std::move(successCallBack), std::move(failureCallBack)));
  }
  /// Runs the action at the next check, never immediately.
  void ExecuteActionOnMainThread(std::function<void()> actionToExecute);

  void CheckForandExecuteTheCompletionInstructionsOfCompletedTasks();

 private:
  template <class T>
  struct Instruction : ITaskCompletionInstruction {
    using Success = std::conditional_t<std::is_void_v<T>, std::function<void()>,
                                       std::function<void(const typename Task<T>::Value&)>>;
    Instruction(Task<T> task, Success success, Failure failure)
        : BasisTask(std::move(task)), OnSuccess(std::move(success)), OnFailure(std::move(failure)) {}
    TaskState State() const override { return BasisTask.State(); }
    void InvokeSuccessCallBack() override {
      if constexpr (std::is_void_v<T>) {
        OnSuccess();
      } else {
        OnSuccess(BasisTask.Result());
      }
    }
    void InvokeFailureCallBack() override { OnFailure(BasisTask.Error().Flatten()); }
    Task<T> BasisTask;
    Success OnSuccess;
    Failure OnFailure;
  };
  void Add(std::shared_ptr<ITaskCompletionInstruction> instruction);

  std::mutex _lock;
  std::vector<std::shared_ptr<ITaskCompletionInstruction>> _uponTaskCompletionInstructionList;
};
