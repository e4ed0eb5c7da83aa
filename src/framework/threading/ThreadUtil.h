#pragma once

#include <cstdint>
#include <functional>
#include <memory>

class MainThreadRunner;

/// Runs actions on the main thread, now or when something has come true. From any thread. Without a runner
/// everything handed over is dropped, so start-up calls `Init` before anything else.
class ThreadUtil {
 public:
  /// Makes the runner when there is none.
  static void Init();
  /// Ends the runner, with all that it still holds.
  static void Quit();
  /// One frame of the runner; called by the main thread.
  static void Update();

  static void ExecuteOnMainThread(std::function<void()> action);
  static void WaitFor(std::function<bool()> predicate, std::function<void()> action);
  /// Runs the action in the count-th frame after this call.
  static void WaitForCount(int count, std::function<void()> action);
  /// Calls back once, on a thread of the timer's own.
  static void OneShotTimer(std::function<void()> callback, int64_t delayMilliseconds);

 private:
  static std::shared_ptr<MainThreadRunner> Runner();
};
