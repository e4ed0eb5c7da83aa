#pragma once

#include <cstdint>
#include <functional>
#include <memory>

class MainThreadRunner;

/// Queues actions for the main thread; can be called on any thread. The queue is processed once a frame.
/// Actions are dropped before `Init` and after `Quit`.
class ThreadUtil {
 public:
  /// Creates the runner if necessary.
  static void Init();
  /// Destroys the runner and all queued actions.
  static void Quit();
  /// Runs the queued actions and checks the predicates. Called by the main thread in each frame.
  static void Update();

  static void ExecuteOnMainThread(std::function<void()> action);
  static void WaitFor(std::function<bool()> predicate, std::function<void()> action);
  /// Runs the action after this number of frames.
  static void WaitForCount(int count, std::function<void()> action);
  /// Calls back once on the timer's thread.
  static void OneShotTimer(std::function<void()> callback, int64_t delayMilliseconds);

 private:
  static std::shared_ptr<MainThreadRunner> Runner();
};
