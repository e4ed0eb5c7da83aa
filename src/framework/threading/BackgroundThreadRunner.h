#pragma once

#include <functional>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "framework/core/Signal.h"

/// A queue of actions that run on one or more background threads. Actions that are still queued when it is
/// stopped never run.
class BackgroundThreadRunner {
 public:
  using Action = std::function<void()>;

  explicit BackgroundThreadRunner(std::string name = "", bool autoGenerateThread = true);
  /// Stops and waits for running actions.
  virtual ~BackgroundThreadRunner();
  BackgroundThreadRunner(const BackgroundThreadRunner&) = delete;
  BackgroundThreadRunner& operator=(const BackgroundThreadRunner&) = delete;

  const std::string& Name() const;
  void Enqueue(Action action);
  /// Removes and returns the oldest queued action. Returns an empty one if the queue is empty.
  Action Dequeue();
  int Count() const;
  /// Waits until no action is queued or running, or until the timeout. Returns at once while paused. For
  /// headless programs, whose frames don't take real time.
  void WaitUntilIdle(std::chrono::milliseconds longest) const;
  void Stop();
  /// Long actions should check this and return early.
  bool IsStopped() const;
  /// Also waits for running actions. Don't call it on a thread of the runner.
  void StopAndWait();
  void Pause() { SetPaused(true); }
  void Resume() { SetPaused(false); }

 protected:
  /// Adds a thread.
  void MakeThread(const std::string& name);
  /// Makes the threads pause and stop together with the application.
  void FollowApplication();

 private:
  struct Work;
  static void BackgroundThread(Work& work);
  void SetPaused(bool isPaused);

  std::unique_ptr<Work> _work;
  std::vector<std::thread> _threads;
  Subscription _onPause, _onQuit;
};

/// The application's shared runner with a single thread: actions run in order.
class PersistantBackgroundThreadRunner : public BackgroundThreadRunner {
 public:
  static inline std::shared_ptr<PersistantBackgroundThreadRunner> Instance;
  /// Creates the instance if necessary.
  static void Init();
  explicit PersistantBackgroundThreadRunner(std::string name);
};

/// The application's shared runner with several threads: actions complete in any order.
class ParallelBackgroundThreadRunner : public BackgroundThreadRunner {
 public:
  static inline std::shared_ptr<ParallelBackgroundThreadRunner> Instance;
  /// Creates the instance if necessary.
  static void Init(int numberOfThreads);
  ParallelBackgroundThreadRunner(std::string name, int numberOfThreads);
};
