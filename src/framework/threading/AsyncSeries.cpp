#include "framework/threading/AsyncSeries.h"

#include <deque>

#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/storage/ApplicationLifecycle.h"
#include "framework/threading/ThreadUtil.h"

namespace {
const Logger logger("AsyncSeries");
}

struct AsyncSeries::State : std::enable_shared_from_this<State> {
  struct NamedStep {
    std::string Name;
    Step Run;
  };
  std::string LogTitle;
  std::deque<NamedStep> Queue;
  bool ExecuteOnMainThread = true;
  Callback FinishedCallback;

  void RunNext() {
    if (Queue.empty()) {
      SafeInvoke(FinishedCallback);
      return;
    }
    auto start = [self = shared_from_this(), step = std::move(Queue.front())] { self->Start(step); };
    Queue.pop_front();
    if (ExecuteOnMainThread) {
      ThreadUtil::ExecuteOnMainThread(std::move(start));
    } else {
      start();
    }
  }

  void Start(const NamedStep& step) {
    logger.Info("[{0}] {1} {2}", ApplicationLifecycle::GetElapsed(), LogTitle, step.Name);
    try {
      step.Run([self = shared_from_this()] { self->RunNext(); });
    } catch (const std::exception& error) {
      logger.Error("{0} ended at {1}: {2}", LogTitle, step.Name, error.what());
      Queue.clear();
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

AsyncSeries& AsyncSeries::Add(std::string name, Step step) {
  if (step) _state->Queue.push_back({std::move(name), std::move(step)});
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
  // Forgotten before the call: the step under way may still report its end.
  const Callback finished = std::exchange(_state->FinishedCallback, nullptr);
  if (invokeFinishedCallback) SafeInvoke(finished);
}
