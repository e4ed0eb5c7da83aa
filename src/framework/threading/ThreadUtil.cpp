/*
 * Passes work to the `MainThreadRunner` and runs timers on a thread of their own. Calls to the
 * runner go through a `shared_ptr` copy from `Runner`, so a `Quit` on another thread or within an
 * action can't destroy it during use. `TimerThread` keeps its callbacks sorted by due time and
 * sleeps until the first one.
 */
#include "framework/threading/ThreadUtil.h"

#include <chrono>
#include <condition_variable>
#include <map>
#include <thread>

#include "framework/core/Log.h"
#include "framework/threading/MainThreadRunner.h"

namespace {

using SystemClock = std::chrono::steady_clock;

const Logger logger("ThreadUtil");
std::mutex runnerLock;
std::shared_ptr<MainThreadRunner> runner;

/// A thread that sleeps until the next callback is due. Pending callbacks are dropped at the end of the
/// process.
class TimerThread {
 public:
  ~TimerThread() {
    {
      std::lock_guard lock(_lock);
      _isAlive = false;
    }
    _changed.notify_all();
    _thread.join();
  }
  void Add(SystemClock::time_point due, std::function<void()> callback) {
    {
      std::lock_guard lock(_lock);
      // A multimap, because several callbacks may be due at the same moment; they then run in the
      // order in which they were added.
      _pending.emplace(due, std::move(callback));
    }
    // The new callback may be due before the one the thread is sleeping for, so it must work out
    // its wait again.
    _changed.notify_all();
  }

 private:
  void Run() {
    std::unique_lock lock(_lock);
    while (_isAlive) {
      if (_pending.empty()) {
        _changed.wait(lock);
      } else if (const auto due = _pending.begin()->first; due > SystemClock::now()) {
        _changed.wait_until(lock, due);
      } else {
        auto next = _pending.extract(_pending.begin());
        lock.unlock();
        try {
          next.mapped()();
        } catch (const std::exception& error) {
          logger.Error("A timer's action failed: {0}", error.what());
        }
        // Destroys the callback before locking again, since destructors of captured objects may
        // call `Add`, which takes the same lock.
        next = {};
        lock.lock();
      }
    }
  }

  std::mutex _lock;
  std::condition_variable _changed;
  std::multimap<SystemClock::time_point, std::function<void()>> _pending;
  bool _isAlive = true;
  // Must stay the last member, because the thread starts here and uses the others at once.
  std::thread _thread{&TimerThread::Run, this};
};

}  // namespace

std::shared_ptr<MainThreadRunner> ThreadUtil::Runner() {
  std::lock_guard lock(runnerLock);
  return runner;
}

void ThreadUtil::Init() {
  std::lock_guard lock(runnerLock);
  if (!runner) runner = std::make_shared<MainThreadRunner>();
}

void ThreadUtil::Quit() {
  std::shared_ptr<MainThreadRunner> last;
  // Declared after `last`, so the lock is released before the runner is destroyed and destructors
  // of queued actions may call `ThreadUtil`.
  std::lock_guard lock(runnerLock);
  last.swap(runner);
}

void ThreadUtil::Update() {
  if (auto runner = Runner()) runner->Update();
}

void ThreadUtil::ExecuteOnMainThread(std::function<void()> action) {
  if (auto runner = Runner()) runner->Enqueue(std::move(action));
}

void ThreadUtil::WaitFor(std::function<bool()> predicate, std::function<void()> action) {
  if (auto runner = Runner()) runner->AddWait(std::move(predicate), std::move(action));
}

void ThreadUtil::WaitForCount(int count, std::function<void()> action) {
  // For 3, the counter goes to 2, 1 and 0, and the third check returns true. Counts below 1 act
  // like 1 and end at the first check.
  WaitFor([count]() mutable { return --count < 1; }, std::move(action));
}

void ThreadUtil::OneShotTimer(std::function<void()> callback, int64_t delayMilliseconds) {
  static TimerThread timers;
  if (callback)
    timers.Add(SystemClock::now() + std::chrono::milliseconds(delayMilliseconds), std::move(callback));
}
