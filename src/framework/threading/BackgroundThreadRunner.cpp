/*
 * Runs queued actions on worker threads that share one `Work` block. `Enqueue` adds an action and
 * wakes a worker, whose loop in `BackgroundThread` takes the oldest one and runs it without
 * holding the lock. `Lock` guards the queue, the flags and the running count; `Changed` wakes the
 * workers and `Finished` wakes `WaitUntilIdle`. Stopping is final, because nothing sets `IsAlive`
 * back to true.
 */
#include "framework/threading/BackgroundThreadRunner.h"

#include <pthread.h>

#include <condition_variable>
#include <deque>
#include <mutex>

#include "framework/core/Log.h"
#include "framework/threading/ApplicationLifecycle.h"

struct BackgroundThreadRunner::Work {
  std::string Name;
  mutable std::mutex Lock;
  std::condition_variable Changed;
  /// Wakes `WaitUntilIdle`.
  std::condition_variable Finished;
  // Actions taken from the queue but not finished yet. An empty queue alone doesn't mean idle,
  // since the last action may still be running.
  int Running = 0;
  std::deque<Action> Actions;
  bool IsAlive = true;
  bool IsPaused = false;
  Logger Log{"BackgroundThreadRunner"};
};

BackgroundThreadRunner::BackgroundThreadRunner(std::string name, bool autoGenerateThread)
    : _work(std::make_unique<Work>()) {
  _work->Name = name.empty() ? "BackgroundThreadRunner" : std::move(name);
  if (autoGenerateThread) MakeThread(_work->Name);
}

BackgroundThreadRunner::~BackgroundThreadRunner() {
  StopAndWait();
}

void BackgroundThreadRunner::StopAndWait() {
  Stop();
  for (std::thread& thread : _threads) thread.join();
  // Makes a second call harmless, such as the destructor's after an explicit `StopAndWait`;
  // joining a thread twice would throw.
  _threads.clear();
}

const std::string& BackgroundThreadRunner::Name() const {
  return _work->Name;
}

void BackgroundThreadRunner::Enqueue(Action action) {
  {
    std::lock_guard lock(_work->Lock);
    _work->Actions.push_back(std::move(action));
  }
  // One action needs one worker. Only workers wait on `Changed`, so this wake-up can't be spent on
  // `WaitUntilIdle`.
  _work->Changed.notify_one();
}

BackgroundThreadRunner::Action BackgroundThreadRunner::Dequeue() {
  std::lock_guard lock(_work->Lock);
  if (_work->Actions.empty()) return nullptr;
  Action action = std::move(_work->Actions.front());
  _work->Actions.pop_front();
  return action;
}

int BackgroundThreadRunner::Count() const {
  std::lock_guard lock(_work->Lock);
  return static_cast<int>(_work->Actions.size());
}

void BackgroundThreadRunner::WaitUntilIdle(std::chrono::milliseconds longest) const {
  std::unique_lock lock(_work->Lock);
  _work->Finished.wait_for(lock, longest, [this] {
    return _work->IsPaused || !_work->IsAlive || (_work->Actions.empty() && _work->Running == 0);
  });
}

void BackgroundThreadRunner::Stop() {
  {
    std::lock_guard lock(_work->Lock);
    _work->IsAlive = false;
  }
  _work->Changed.notify_all();
  _work->Finished.notify_all();
}

bool BackgroundThreadRunner::IsStopped() const {
  std::lock_guard lock(_work->Lock);
  return !_work->IsAlive;
}

void BackgroundThreadRunner::SetPaused(bool isPaused) {
  {
    std::lock_guard lock(_work->Lock);
    _work->IsPaused = isPaused;
  }
  _work->Changed.notify_all();
  _work->Finished.notify_all();
}

void BackgroundThreadRunner::MakeThread(const std::string& name) {
  // The thread holds a plain pointer to `Work`. It stays valid because the destructor joins the
  // threads before the members are destroyed.
  _threads.emplace_back([work = _work.get(), name] {
    pthread_setname_np(pthread_self(),
                       name.substr(0, 15).c_str());  // Linux limits thread names to 15 characters.
    BackgroundThread(*work);
  });
}

void BackgroundThreadRunner::FollowApplication() {
  _onPause =
      ApplicationLifecycle::ApplicationPauseListeners.Listen([this](bool isPaused) { SetPaused(isPaused); });
  _onQuit = ApplicationLifecycle::ApplicationQuitListeners.Listen([this] { Stop(); });
}

void BackgroundThreadRunner::BackgroundThread(Work& work) {
  work.Log.Debug("Thread started name={0}", work.Name);
  std::unique_lock lock(work.Lock);
  while (work.IsAlive) {
    if (work.IsPaused || work.Actions.empty()) {
      // The loop tests everything again after waking, since a wake-up can be spurious and another
      // worker may have taken the action already.
      work.Changed.wait(lock);
      continue;
    }
    Action action = std::move(work.Actions.front());
    work.Actions.pop_front();
    ++work.Running;
    lock.unlock();
    try {
      if (action) action();
    } catch (const std::exception& error) {
      work.Log.Error("{0}", error.what());
    }
    // Destroys the captured objects without the lock, so their destructors may enqueue actions,
    // and before the count drops, so the runner doesn't count as idle too early.
    action = nullptr;
    lock.lock();
    --work.Running;
    work.Finished.notify_all();
  }
  lock.unlock();
  work.Log.Debug("Thread quit name={0}", work.Name);
}

void PersistantBackgroundThreadRunner::Init() {
  if (!Instance) Instance = std::make_shared<PersistantBackgroundThreadRunner>("Persistant");
}

PersistantBackgroundThreadRunner::PersistantBackgroundThreadRunner(std::string name)
    : BackgroundThreadRunner(std::move(name)) {
  FollowApplication();
}

void ParallelBackgroundThreadRunner::Init(int numberOfThreads) {
  // Once the instance exists, further calls change nothing, even with another number of threads.
  if (!Instance) Instance = std::make_shared<ParallelBackgroundThreadRunner>("Parallel", numberOfThreads);
}

ParallelBackgroundThreadRunner::ParallelBackgroundThreadRunner(std::string name, int numberOfThreads)
    : BackgroundThreadRunner(std::move(name), false) {
  FollowApplication();
  for (int number = 1; number <= numberOfThreads; ++number) MakeThread("Parallel " + std::to_string(number));
}
