#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

/// Runs the actions of `ThreadUtil` on the main thread, once a frame. Created by `ThreadUtil::Init`.
class MainThreadRunner {
 public:
  using Action = std::function<void()>;

  void Enqueue(Action action);
  /// Checks the predicate once a frame and runs the action when it first returns true.
  void AddWait(std::function<bool()> isReady, Action action);
  /// Runs the queued actions, including those that they queue, and then checks the predicates.
  void Update();

 private:
  struct WaitTask {
    std::function<bool()> IsReady;
    Action Run;
  };
  std::mutex _lock;
  std::deque<Action> _queue;
  std::vector<std::shared_ptr<WaitTask>> _waitTasks;
};
