/*
 * Builds chains of tasks: each public method creates a source, registers a continuation on the
 * earlier task and returns the source's task. The continuation ends the source with a result,
 * errors or a cancellation. Exceptions from a step go into the source instead of the thread that
 * ended the earlier task. Steps run on that thread, or within the call itself if the earlier task
 * has already ended.
 */
#pragma once

#include <atomic>

#include "framework/tasks/Task.h"

/// Chains tasks like try, catch and finally. After a failure or cancellation, `ThenTryWith` skips its step,
/// and the returned task also fails or is cancelled. Null arguments throw immediately.
class TaskExtensions {
 public:
  /// The step receives the previous result, if any, and may return nothing, a value or a task.
  template <class T, class Step>
  static auto ThenTryWith(const Task<T>& taskToContinueFrom, Step toExecute) {
    Require(taskToContinueFrom, "taskToContinueFrom");
    Require(toExecute, "toExecute");
    using Returned = decltype(Call(toExecute, taskToContinueFrom));
    using Next = typename Unwrapped<Returned>::Type;
    // If the step returns a task, Next is the type of its result, so a step returning Task<int>
    // gives a Task<int> and not a nested one.
    const TaskCompletionSource<Next> source;
    // Captures copies, because the continuation may run long after this call has returned. Copies
    // of the source end the same task.
    taskToContinueFrom.ContinueWith([taskToContinueFrom, toExecute, source] {
      if (SetCompletionStateIfTaskCancelledOrFaulted(source, taskToContinueFrom)) return;
      Try(source, [&] {
        if constexpr (Unwrapped<Returned>::IsTask) {
          const Returned inner = Call(toExecute, taskToContinueFrom);
          // An empty task has no state to wait for. Thrown inside Try, this makes the returned
          // task fail.
          if (!inner) throw std::invalid_argument(NullTask<T, Next>());
          // The step has only supplied the inner task. The source ends together with it, so later
          // steps wait for the inner work too.
          inner.ContinueWith([inner, source] {
            if (!SetCompletionStateIfTaskCancelledOrFaulted(source, inner))
              source.TrySetResult(inner.Result());
          });
        } else if constexpr (std::is_void_v<Returned>) {
          Call(toExecute, taskToContinueFrom);
          source.TrySetResult();
        } else {
          source.TrySetResult(Call(toExecute, taskToContinueFrom));
        }
      });
    });
    return source.Task();
  }

  /// Runs the action after all tasks have succeeded. If any has failed, the returned task has all of their
  /// errors. Otherwise, if any was cancelled, it is cancelled.
  static Task<> ThenTryWith(const std::vector<Task<>>& taskList, std::function<void()> toExecute) {
    Require(toExecute, "toExecute");
    // Without tasks no continuation would run, and the returned task would never end.
    if (taskList.empty()) throw std::invalid_argument("TaskList cannot be empty.");
    for (const Task<>& task : taskList) {
      // All tasks are checked before the first continuation is registered, so a null one can't
      // leave a half-connected list behind.
      if (!task) throw std::invalid_argument("One of the tasks in taskList was null");
    }
    const TaskCompletionSource<> source;
    // Starts with the full count, because tasks that have already ended call back during the loop.
    // With three tasks it goes to 2, 1 and 0, and only the last one to end calls EndAll. It is
    // atomic because tasks may end on different threads.
    const auto left = std::make_shared<std::atomic<size_t>>(taskList.size());
    for (const Task<>& task : taskList) {
      task.ContinueWith([=] {
        if (--*left == 0) EndAll(source, taskList, toExecute);
      });
    }
    return source.Task();
  }

  /// Calls the handler after a failure. The returned task then succeeds, unless the handler throws.
  static Task<> ThenCatchWith(const Task<>& taskToContinueFrom,
                              std::function<void(const AggregateError&)> handleExceptionsAction) {
    // The empty braces are the placeholder value that a task without a result holds.
    return Catch(taskToContinueFrom, std::move(handleExceptionsAction), {});
  }
  // type_identity_t keeps the default value out of the deduction, so T comes from the task alone
  // and a plain 0 fits a Task<int64_t>.
  template <class T>
  static Task<T> ThenCatchWith(const Task<T>& taskToContinueFrom,
                               std::function<void(const AggregateError&)> handleExceptionsAction,
                               std::type_identity_t<T> defaultValueToReturnIfAllExceptionsHandled) {
    return Catch(taskToContinueFrom, std::move(handleExceptionsAction),
                 std::move(defaultValueToReturnIfAllExceptionsHandled));
  }

  /// Runs the action after every outcome, including failure and cancellation. The returned task has the same
  /// outcome, unless the action throws.
  template <class T>
  static Task<T> ThenFinallyWith(const Task<T>& taskToContinueFrom, std::function<void()> toExecute) {
    Require(taskToContinueFrom, "taskToContinueFrom");
    Require(toExecute, "toExecute");
    const TaskCompletionSource<T> source;
    taskToContinueFrom.ContinueWith([=] {
      Try(source, [&] {
        // Runs before the source ends, so later steps see its effects. If it throws, its error
        // replaces the earlier outcome, even an earlier failure.
        toExecute();
        if (!SetCompletionStateIfTaskCancelledOrFaulted(source, taskToContinueFrom)) {
          source.TrySetResult(taskToContinueFrom.Result());
        }
      });
    });
    return source.Task();
  }

 private:
  // Tells whether a step returned a task and which result type it leads to. Only one level is
  // unwrapped.
  template <class T>
  struct Unwrapped {
    using Type = T;
    static constexpr bool IsTask = false;
  };
  template <class T>
  struct Unwrapped<Task<T>> {
    using Type = T;
    static constexpr bool IsTask = true;
  };

  template <class Argument>
  static void Require(const Argument& argument, const char* name) {
    // Types without an operator bool, such as lambdas, can't be null and skip the check.
    if constexpr (requires { argument.operator bool(); }) {
      if (!argument)
        throw std::invalid_argument(std::string("Value cannot be null. Parameter name: ") + name);
    }
  }
  // Reads the earlier result, so the earlier task must have completed successfully.
  template <class Step, class T>
  static auto Call(const Step& step, const Task<T>& earlier) {
    if constexpr (std::is_void_v<T>) {
      return step();
    } else {
      return step(earlier.Result());
    }
  }
  template <class T, class Run>
  static void Try(const TaskCompletionSource<T>& source, const Run& run) {
    try {
      run();
    } catch (...) {
      // Has no effect if run had already ended the source.
      source.TrySetErrors({std::current_exception()});
    }
  }
  // Passes on a failure or cancellation. Returns false only for a completed task, whose result may
  // then be read. Call it after the task has ended: for a running one it returns true without
  // ending the source.
  template <class T, class Earlier>
  static bool SetCompletionStateIfTaskCancelledOrFaulted(const TaskCompletionSource<T>& source,
                                                         const Task<Earlier>& task) {
    const TaskState state = task.State();
    // Hands over the inner errors instead of the aggregate, so that errors don't nest deeper with
    // each step.
    if (state == TaskState::Faulted) source.TrySetErrors(task.Error().InnerErrors);
    if (state == TaskState::Cancelled) source.TryCancel();
    return state != TaskState::Completed;
  }
  template <class T>
  static Task<T> Catch(const Task<T>& task, std::function<void(const AggregateError&)> handler,
                       typename Task<T>::Value fallback) {
    Require(task, "taskToContinueFrom");
    Require(handler, "handleExceptionsAction");
    const TaskCompletionSource<T> source;
    task.ContinueWith([=] {
      if (task.State() == TaskState::Faulted) {
        Try(source, [&] {
          // If the handler throws, the fallback is skipped and the new error replaces the ones it
          // was given.
          handler(task.Error());
          source.TrySetResult(fallback);
        });
      } else if (!SetCompletionStateIfTaskCancelledOrFaulted(source, task)) {
        source.TrySetResult(task.Result());
      }
    });
    return source.Task();
  }
  static void EndAll(const TaskCompletionSource<>& source, const std::vector<Task<>>& tasks,
                     const std::function<void()>& toExecute) {
    std::vector<std::exception_ptr> errors;
    bool isCancelled = false;
    // All tasks have ended by now, so their states no longer change. Errors are collected in list
    // order, not in the order in which the tasks failed.
    for (const Task<>& task : tasks) {
      isCancelled = isCancelled || task.State() == TaskState::Cancelled;
      if (task.State() != TaskState::Faulted) continue;
      const AggregateError error = task.Error();
      errors.insert(errors.end(), error.InnerErrors.begin(), error.InnerErrors.end());
    }
    // Failures take precedence: one task with two errors and one cancelled task give a failure
    // with two errors.
    if (!errors.empty()) {
      source.TrySetErrors(std::move(errors));
    } else if (isCancelled) {
      source.TryCancel();
    } else {
      Try(source, [&] {
        toExecute();
        source.TrySetResult();
      });
    }
  }
  template <class T, class Next>
  static std::string NullTask() {
    // Chosen by whether the earlier task and the returned one have results: with an int before and
    // nothing after, it is "Func<T, Task>".
    const char* overload = std::is_void_v<T>
                               ? (std::is_void_v<Next> ? "Func<Task>" : "Func<Task<T>>")
                               : (std::is_void_v<Next> ? "Func<T, Task>" : "Func<T1, Task<T2>>");
    return std::string(
               "The lambda parameter named 'toExecute' returned a null task when executed. Lambda was "
               "executed in call : ThenTryWith(") +
           overload + " toExecute Parameter name: taskToExecute";
  }
};
