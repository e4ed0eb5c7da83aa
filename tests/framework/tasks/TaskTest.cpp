/*
 * Checks how the outcome of a task travels through chained continuations and through a manager
 * that calls back when it is pumped. The tests hold completion sources, build on their tasks while
 * these are still running and then end the sources by hand, so the moment of each completion is
 * fixed. Outcomes are compared as text or as a list of recorded calls.
 */
#include <gmock/gmock.h>

#include "framework/tasks/EngineSafeAsyncManager.h"
#include "framework/tasks/TaskExtensions.h"

using testing::ElementsAre;

namespace {

std::exception_ptr Error(const char* text) {
  return std::make_exception_ptr(std::runtime_error(text));
}
std::string EndOf(const auto& task) {
  switch (task.State()) {
    case TaskState::Completed:
      return "completed";
    case TaskState::Faulted:
      return task.Error().what();
    case TaskState::Cancelled:
      return "cancelled";
    default:
      return "running";
  }
}

// The value 2 becomes 4, then the text "4", and each of the three lambdas counts one step. A fault
// or a cancellation at the source skips all three, so the steps stay at 0 while the outcome still
// reaches the end of the chain.
TEST(TaskExtensions, ChainsStopAtAFailure) {
  struct Case {
    const char* Name;
    std::function<void(const TaskCompletionSource<int>&)> End;
    std::string Chain, Caught, Finally;
    int Steps;
  };
  const Case cases[] = {
      {"completed", [](auto& source) { source.TrySetResult(2); }, "completed", "completed", "completed", 3},
      {"faulted",
       [](auto& source) {
         source.TrySetErrors({Error("a"), Error("b")});
       },
       "a; b", "completed", "a; b", 0},
      {"cancelled", [](auto& source) { source.TryCancel(); }, "cancelled", "cancelled", "cancelled", 0},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.Name);
    const TaskCompletionSource<int> source;
    int steps = 0, finals = 0;
    const auto doubled =
        TaskExtensions::ThenTryWith(source.Task(), [&](int value) { return ++steps, value * 2; });
    const auto inner = TaskExtensions::ThenTryWith(doubled, [&](int value) {
      const TaskCompletionSource<std::string> made;
      made.TrySetResult(std::to_string(value));
      ++steps;
      return made.Task();
    });
    const Task<> chain = TaskExtensions::ThenTryWith(inner, [&](const std::string&) { ++steps; });
    // A caught fault turns into a completed task that holds the default value. Cancellation is not
    // a fault, so it passes through the catch unchanged.
    const auto caught = TaskExtensions::ThenCatchWith(
        inner, [](const AggregateError&) {}, "default");
    const auto finally = TaskExtensions::ThenFinallyWith(chain, [&] { ++finals; });
    EXPECT_EQ(EndOf(finally), "running");
    test.End(source);
    EXPECT_EQ(EndOf(chain), test.Chain);
    EXPECT_EQ(EndOf(caught), test.Caught);
    if (caught.State() == TaskState::Completed) {
      EXPECT_EQ(caught.Result(), test.Steps ? "4" : "default");
    }
    EXPECT_EQ(EndOf(finally), test.Finally);
    EXPECT_EQ(steps, test.Steps);
    EXPECT_EQ(finals, 1);
  }

  const TaskCompletionSource<> done, failed, cancelled;
  // The combined task waits for all its parts: the cancellation alone doesn't end it while one
  // part still runs. Once all have ended, a fault outranks a cancellation.
  const Task<> all = TaskExtensions::ThenTryWith({done.Task(), failed.Task(), cancelled.Task()}, [] {});
  done.TrySetResult();
  cancelled.TryCancel();
  EXPECT_EQ(EndOf(all), "running");
  failed.TrySetErrors({Error("a"), Error("b")});
  EXPECT_EQ(EndOf(all), "a; b");
  EXPECT_EQ(EndOf(TaskExtensions::ThenTryWith({done.Task(), cancelled.Task()}, [] {})), "cancelled");
  // A default-constructed Task counts as null. Returning one faults the chained task, whereas the
  // empty list below throws directly at the call.
  EXPECT_EQ(EndOf(TaskExtensions::ThenTryWith(done.Task(), [] { return Task<int>(); })),
            "The lambda parameter named 'toExecute' returned a null task when executed. Lambda was executed "
            "in call : "
            "ThenTryWith(Func<Task<T>> toExecute Parameter name: taskToExecute");
  EXPECT_THROW(TaskExtensions::ThenTryWith(std::vector<Task<>>(), [] {}), std::invalid_argument);
}

TEST(EngineSafeAsyncManager, CallsBackInTheOrderOfAdding) {
  EngineSafeAsyncManager manager;
  std::vector<std::string> seen;
  const TaskCompletionSource<int> first;
  const TaskCompletionSource<> second, third, cancelled;
  manager.AddTaskCompletionInstruction(
      first.Task(), [&](int value) { seen.push_back(std::to_string(value)); }, nullptr);
  manager.AddTaskCompletionInstruction(second.Task(), nullptr, nullptr);
  manager.AddTaskCompletionInstruction(third.Task(), nullptr, [&](const AggregateError& error) {
    // Nested aggregates are flattened: a plus the pair b and c gives 3 errors.
    seen.push_back(std::to_string(error.InnerErrors.size()) + " errors");
    // An action queued from inside a callback waits for the next pump.
    manager.ExecuteActionOnMainThread([&] { seen.push_back("next pass"); });
  });
  manager.AddTaskCompletionInstruction(
      cancelled.Task(), [&] { seen.push_back("never"); }, nullptr);
  const auto pump = [&] {
    manager.CheckForandExecuteTheCompletionInstructionsOfCompletedTasks();
    return std::exchange(seen, {});
  };
  EXPECT_THAT(pump(), ElementsAre());
  third.TrySetErrors({Error("a"), std::make_exception_ptr(AggregateError({Error("b"), Error("c")}))});
  second.TrySetResult();
  first.TrySetResult(7);
  cancelled.TryCancel();
  // The third task ended before the first, yet the order of adding decides.
  EXPECT_THAT(pump(), ElementsAre("7", "3 errors"));
  EXPECT_THAT(pump(), ElementsAre("next pass"));
  EXPECT_THAT(pump(), ElementsAre());
}

}  // namespace
