#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

/// Runs on the main thread what `ThreadUtil` hands over, once a frame. Made by `ThreadUtil::Init`.
class MainThreadRunner {
 public:
  using Action = std::function<void()>;

  void Enqueue(Action action);
  /// Runs the action in the first frame in which the predicate, asked once a frame, answers true.
  void AddWait(std::function<bool()> isReady, Action action);
  /// One frame. What is queued while it runs still belongs to it.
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
