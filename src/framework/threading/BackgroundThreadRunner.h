#pragma once

#include <functional>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "framework/core/Signal.h"

/// A queue of slow work and the threads that take from it. Results go back to the main thread through the
/// `TaskQueue`. Whoever makes a runner pauses and stops it; actions still queued when it stops never run.
class BackgroundThreadRunner {
 public:
  using Action = std::function<void()>;

  explicit BackgroundThreadRunner(std::string name = "", bool autoGenerateThread = true);
  /// Stops, and waits for the actions that are running.
  virtual ~BackgroundThreadRunner();
  BackgroundThreadRunner(const BackgroundThreadRunner&) = delete;
  BackgroundThreadRunner& operator=(const BackgroundThreadRunner&) = delete;

  const std::string& Name() const;
  void Enqueue(Action action);
  /// The oldest action, or an empty one.
  Action Dequeue();
  int Count() const;
  /// Returns when nothing is queued or running, or after that time, and at once while paused: for programs
  /// whose frames don't take their real time.
  void WaitUntilIdle(std::chrono::milliseconds longest) const;
  void Stop();
  /// Asked by long actions, which then come to an early end.
  bool IsStopped() const;
  /// Also waits for the actions that are running; not for a thread of the runner itself.
  void StopAndWait();
  void Pause() { SetPaused(true); }
  void Resume() { SetPaused(false); }

 protected:
  /// Adds a worker.
  void MakeThread(const std::string& name);
  /// Pauses and stops with the application.
  void FollowApplication();

 private:
  struct Work;
  static void BackgroundThread(Work& work);
  void SetPaused(bool isPaused);

  std::unique_ptr<Work> _work;
  std::vector<std::thread> _threads;
  Subscription _onPause, _onQuit;
};

/// The shared runner of the application with one thread: its actions run strictly one after another.
class PersistantBackgroundThreadRunner : public BackgroundThreadRunner {
 public:
  static inline std::shared_ptr<PersistantBackgroundThreadRunner> Instance;
  /// Makes the instance when there is none.
  static void Init();
  explicit PersistantBackgroundThreadRunner(std::string name);
};

/// The shared runner of the application with several threads; actions finish in any order.
class ParallelBackgroundThreadRunner : public BackgroundThreadRunner {
 public:
  static inline std::shared_ptr<ParallelBackgroundThreadRunner> Instance;
  /// Makes the instance when there is none.
  static void Init(int numberOfThreads);
  ParallelBackgroundThreadRunner(std::string name, int numberOfThreads);
};
