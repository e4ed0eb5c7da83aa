/*
 * Runs a queue of named steps one after another. `Run` stores the final callback and calls
 * `RunNext`, which passes the front step to `Start`; the step's completion callback leads back to
 * `RunNext` until the queue is empty. The pending lambdas share ownership of `State`, so a series
 * can outlive its `AsyncSeries` object. `State` has no lock, so `Add` and `Stop` must not overlap
 * with a step that completes on another thread.
 */
#include "framework/threading/AsyncSeries.h"

#include <deque>

#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "framework/threading/FailedSteps.h"
#include "framework/threading/ThreadUtil.h"

namespace {
const Logger logger("AsyncSeries");

/// Returns true once this time has passed. While the game is in the background no frames run and no step can
/// finish, so longer gaps between two calls count as one second.
std::function<bool()> MakeTimer(std::chrono::milliseconds timeout) {
  static constexpr int64_t longestFrame = 1000;
  // With a timeout of 5000 ms, a gap of 30 seconds between two calls takes off only 1000 ms and
  // leaves 4000. The remaining time is part of the lambda and changes only when it is called.
  return [left = int64_t{timeout.count()}, last = ApplicationLifecycle::GetElapsed()]() mutable {
    const int64_t now = ApplicationLifecycle::GetElapsed();
    left -= std::min(now - std::exchange(last, now), longestFrame);
    return left <= 0;
  };
}
}  // namespace

struct AsyncSeries::State : std::enable_shared_from_this<State> {
  struct NamedStep {
    std::string Name;
    Step Run;
    std::optional<std::chrono::milliseconds> Timeout;
  };
  std::string LogTitle;
  std::optional<std::chrono::milliseconds> Timeout;
  std::deque<NamedStep> Queue;
  bool ExecuteOnMainThread = true;
  Callback FinishedCallback;

  void RunNext() {
    if (Queue.empty()) {
      SafeInvoke(FinishedCallback);
      return;
    }
    // The step is moved into the lambda before `pop_front` destroys its place in the queue.
    auto start = [self = shared_from_this(), step = std::move(Queue.front())] { self->Start(step); };
    Queue.pop_front();
    if (ExecuteOnMainThread) {
      ThreadUtil::ExecuteOnMainThread(std::move(start));
    } else {
      // Runs inside the completion call of the previous step, so steps that complete at once nest
      // on the stack.
      start();
    }
  }

  void Start(const NamedStep& step) {
    logger.Info("[{0}] {1} {2}", ApplicationLifecycle::GetElapsed(), LogTitle, step.Name);
    // Shared by the completion callback and the timeout. Only the first `exchange` returns false,
    // so a late answer after the timeout, or an exception thrown after the step has called back,
    // can't start another step.
    const auto isDone = std::make_shared<std::atomic<bool>>(false);
    const Callback goOn = [self = shared_from_this(), isDone] {
      if (!isDone->exchange(true)) self->RunNext();
    };
    if (step.Timeout) {
      // The wait also ends when the step is done, which releases the captured callback, and with
      // it the state, before the full timeout.
      ThreadUtil::WaitFor([isDone, isOver = MakeTimer(*step.Timeout)] { return *isDone || isOver(); },
                          [isDone, goOn, name = LogTitle + ": " + step.Name] {
                            if (*isDone) return;
                            logger.Error("{0} gives no answer; the next step starts", name);
                            goOn();
                          });
    }
    try {
      step.Run(goOn);
    } catch (const std::exception& error) {
      logger.Error("{0}: {1} failed: {2}", LogTitle, step.Name, error.what());
      FailedSteps::Add(step.Name);
      goOn();
    }
  }
};

AsyncSeries::AsyncSeries(std::string logTitle) : _state(std::make_shared<State>()) {
  _state->LogTitle = std::move(logTitle);
}

AsyncSeries& AsyncSeries::SetExecuteOnMainThread(bool executeOnMainThread) {
  _state->ExecuteOnMainThread = executeOnMainThread;
  return *this;
}

AsyncSeries& AsyncSeries::SetTimeout(std::optional<std::chrono::milliseconds> timeout) {
  _state->Timeout = timeout;
  return *this;
}

AsyncSeries& AsyncSeries::Add(std::string name, Step step) {
  // Each step keeps the timeout that is set at this moment, so a later `SetTimeout` doesn't affect
  // it.
  if (step) _state->Queue.push_back({std::move(name), std::move(step), _state->Timeout});
  return *this;
}

AsyncSeries& AsyncSeries::Add(std::string name, Callback task) {
  if (!task) return *this;
  return Add(std::move(name), Step([task = std::move(task)](const Callback& done) {
               task();
               SafeInvoke(done);
             }));
}

AsyncSeries& AsyncSeries::Add(std::string owner, IAsyncInitializable* target) {
  if (!target) return *this;
  return Add(owner + ".AsyncInitialize",
             Step([target](Callback done) { target->AsyncInitialize(std::move(done)); }));
}

void AsyncSeries::Run(Callback callback) {
  _state->FinishedCallback = std::move(callback);
  _state->RunNext();
}

void AsyncSeries::Stop(bool invokeFinishedCallback) {
  _state->Queue.clear();
  // The callback is cleared first, because the current step would otherwise call it when it ends.
  const Callback finished = std::exchange(_state->FinishedCallback, nullptr);
  if (invokeFinishedCallback) SafeInvoke(finished);
}
