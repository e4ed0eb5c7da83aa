#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <string>
#include <variant>
#include <vector>

/// The errors of a task.
class AggregateError : public std::runtime_error {
 public:
  explicit AggregateError(std::vector<std::exception_ptr> innerErrors)
      : std::runtime_error(Describe(innerErrors)), InnerErrors(std::move(innerErrors)) {}

  /// Returns all errors in a single list without nested aggregates.
  AggregateError Flatten() const {
    std::vector<std::exception_ptr> flat;
    for (const std::exception_ptr& inner : InnerErrors) {
      try {
        std::rethrow_exception(inner);
      } catch (const AggregateError& aggregate) {
        const AggregateError below = aggregate.Flatten();
        flat.insert(flat.end(), below.InnerErrors.begin(), below.InnerErrors.end());
      } catch (...) {
        flat.push_back(inner);
      }
    }
    return AggregateError(std::move(flat));
  }

  std::vector<std::exception_ptr> InnerErrors;

 private:
  static std::string Describe(const std::vector<std::exception_ptr>& errors) {
    std::string text;
    for (const std::exception_ptr& error : errors) {
      if (!text.empty()) text += "; ";
      try {
        std::rethrow_exception(error);
      } catch (const std::exception& known) {
        text += known.what();
      } catch (...) {
        text += "unknown error";
      }
    }
    return text;
  }
};

enum class TaskState { Running, Completed, Faulted, Cancelled };

/// Asynchronous work with a result. A task ends at most once. Copies refer to the same task; a
/// default-constructed one is empty. Created by a `TaskCompletionSource`. Thread-safe.
template <class T = void>
class Task {
 public:
  using Value = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

  explicit operator bool() const { return _work != nullptr; }
  TaskState State() const {
    const std::lock_guard lock(_work->Lock);
    return _work->State;
  }
  bool HasEnded() const { return State() != TaskState::Running; }
  /// Only for successfully completed tasks.
  const Value& Result() const { return *_work->Result; }
  /// Only for failed tasks.
  AggregateError Error() const { return AggregateError(_work->Errors); }

  /// Runs the action once when the task has ended, also after a failure or cancellation. It runs on the
  /// thread that ends the task, or immediately if the task has already ended.
  void ContinueWith(std::function<void()> action) const {
    {
      const std::lock_guard lock(_work->Lock);
      if (_work->State == TaskState::Running) {
        _work->Continuations.push_back(std::move(action));
        return;
      }
    }
    action();
  }

 private:
  template <class>
  friend class TaskCompletionSource;
  struct Work {
    std::mutex Lock;
    TaskState State = TaskState::Running;
    std::optional<Value> Result;
    std::vector<std::exception_ptr> Errors;
    std::vector<std::function<void()>> Continuations;
  };
  std::shared_ptr<Work> _work;
};

/// Creates a task and ends it with a result, errors or a cancellation. Further attempts to end it have no
/// effect and return false.
template <class T = void>
class TaskCompletionSource {
 public:
  TaskCompletionSource() { _task._work = std::make_shared<typename ::Task<T>::Work>(); }
  const ::Task<T>& Task() const { return _task; }

  bool TrySetResult(typename ::Task<T>::Value value = {}) const {
    return End(TaskState::Completed, [&](auto& work) { work.Result = std::move(value); });
  }
  bool TrySetErrors(std::vector<std::exception_ptr> errors) const {
    return End(TaskState::Faulted, [&](auto& work) { work.Errors = std::move(errors); });
  }
  bool TryCancel() const {
    return End(TaskState::Cancelled, [](auto&) {});
  }

 private:
  template <class Fill>
  bool End(TaskState state, const Fill& fill) const {
    std::vector<std::function<void()>> continuations;
    {
      const std::lock_guard lock(_task._work->Lock);
      if (_task._work->State != TaskState::Running) return false;
      fill(*_task._work);
      _task._work->State = state;
      continuations.swap(_task._work->Continuations);
    }
    for (const auto& continuation : continuations) continuation();
    return true;
  }
  ::Task<T> _task;
};
